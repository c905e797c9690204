using System.Globalization;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Toolkit;

/// <summary>A number in the large festive digits; nothing for 0 and below.</summary>
public sealed class UINumberImage : Label
{
    public UINumberImage() => Style = TextStyle.Praise;

    public int CurrentNumber { get; private set; } = -1;

    public void Display(int number)
    {
        CurrentNumber = number;
        Text = number > 0 ? number.ToString(CultureInfo.InvariantCulture) : "";
    }
}
