using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Frame;

/// <summary>Shows one kind of goods with its count, or with hours or minutes if it's unlimited for some time.</summary>
public sealed class GoodsView : Element
{
    readonly Image icon = new() { Top = 0, Width = 58, Height = 58, KeepsAspect = true, TakesTouch = false };
    readonly Label count = new("", TextStyle.Number.At(22)) { Right = -4, Bottom = -2, Width = 46, Height = 28, Align = Align.End };

    public GoodsView()
    {
        (Width, Height) = (62, 68);
        Add(icon);
        Add(count);
    }

    /// <summary>Shows what an item of the shop contains besides coins, each kind in one of the views. Hides the views left over.</summary>
    public static void ShowAll(GoodsView[] views, ShopItem? item)
    {
        foreach (var view in views) view.Active = false;
        var goods = item?.rewards.Where(static r => r.itemId != Goods.Coin) ?? [];
        foreach (var (view, reward) in views.Zip(goods)) view.Show(reward.itemId, reward.count);
    }

    public void Show(string id, int number)
    {
        Active = true;
        var goods = Goods.Of(id);
        icon.Sprite = SpriteCacheHelper.Get(goods.Picture);
        // Goods that last for some time have a stopwatch in their picture. Move it up a little, so that the text stands below.
        (icon.Top, count.Bottom) = goods.TimeOf == null ? (0, -2) : (-7, -3);
        count.Text = goods.TimeOf == null ? $"x{number}" : number < 60 ? $"{number}m" : $"{number / 60}h";
    }
}
