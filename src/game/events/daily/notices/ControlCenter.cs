/*
 * Fetches notices from a server, takes others from push messages, and shows them as alerts that
 * may give an item. Bind connects it to the game's start, to each return from the background and
 * to incoming pushes. Both sources end in InvokeMessageCallback, which passes the notice to
 * OnMessageArrived if that's set, or else queues an alert for the lobby. Confirming the alert
 * calls UseMessage, which gives the item and stores a key for the notice's id, so that a later
 * fetch drops it.
 */
using System.Globalization;
using System.Text.Json;
using Glintmoor.Engine;
using Glintmoor.Game.Analytics;

namespace Glintmoor.Game.Events.Daily.Notices;

/// <summary>Notices from the game's makers to the player, sometimes with a gift. They're fetched in the background and shown in the lobby.</summary>
public static class ControlCenter
{
    public sealed class Data
    {
        public string? protocolVer;
        public int userLv;
        public Msg[]? message;
    }

    public sealed class Msg
    {
        public string? idx, title, desc, source, item, amount, needAck, url;
        public override string ToString() => $"{idx}_{title} : {desc} ({source}:{item} {amount}EA)";
    }

    /// <summary>
    /// PushId stands in for the id of a push message that brings none. UsedKey is the start of a
    /// stored key, so changing it would make old notices appear new.
    /// </summary>
    const string protocolVersion = "2.1", PushId = "fbmessage", UsedKey = "ControlCenter.Used.", OldCoin = "gamemoney";
    const string Place = "api/v1/profile?data=";

    static State state => World.Current.Get<State>();

    /// <summary>If set, this is called with each notice, and the player sees none.</summary>
    public static Action<Msg>? OnMessageArrived { get => state.MessageArrived; set => state.MessageArrived = value; }

    /// <summary>Must be called before the first scene.</summary>
    public static void Bind()
    {
        // These handlers are added and not removed here, so a second call to Bind would run each
        // of them twice.
        Platform.Platform.OnCompleteInitialize += OnCompleteInitialize;
        Platform.Platform.OnEnterFromApplicationPause += static () => Flow.Run(GetControlCenterInfo);
        FirebaseInitializer.OnMessageReceived += OnFIRMessageReceived;
    }

    // Starts the request without waiting for its answer, so the game's start isn't delayed.
    static Task OnCompleteInitialize(IProgress<float>? progress)
    {
        Flow.Run(GetControlCenterInfo);
        progress?.Report(1);
        return Task.CompletedTask;
    }

    // ---- Asking ----

    public static async Task GetControlCenterInfo()
    {
        // Start and resume can both ask at nearly the same time; only one request runs, and the
        // other call is dropped.
        if (!Reachability.Current.IsReachable || state.isDataDownLoading) return;
        // While the consent for targeted ads is still needed, nothing is requested and the player
        // gets the default level.
        if (Platform.Platform.IsNeedTargetingAdsAgree())
        {
            Profile.SetUserLv(Profile.DEFAULT_USER_LV);
            Debugger.Info("ControlCenter.GetControlCenterInfo::set default profile for eu");
            return;
        }
        if (ServiceSettings.Get("profile_url") is not { } home || !Encryptor.HasKey) return;
        // Nothing is awaited between the check above and this line, so no second call can slip in.
        // The `finally` clears the flag even if the request throws, or else no notice would be
        // fetched again.
        state.isDataDownLoading = true;
        try
        {
            var text = await PellorinRequest.GetAsync(home + Place, CreateRequestParam());
            if (text.Length == 0 || ParseControlCenterInfo(text) is not { } data) return;
            // A level that's missing from the answer reads as 0, and falls back to the default
            // like a negative one.
            Profile.SetUserLv(data.userLv > 0 ? data.userLv : Profile.DEFAULT_USER_LV);
            foreach (var msg in data.message ?? []) InvokeMessageCallback(msg);
        }
        finally { state.isDataDownLoading = false; }
    }

    static OrderedDictionary<string, string> CreateRequestParam() => new() { ["protocolVer"] = protocolVersion, ["vid"] = Profile.VID };

    /// <summary>
    /// Returns null if the text can't be read. Otherwise `message` is never null, and holds only
    /// valid notices that haven't been used.
    /// </summary>
    public static Data? ParseControlCenterInfo(string json)
    {
        try
        {
            var data = Json.Read<Data>(json);
            Debugger.Assert(data != null, "ControlCenter.ParseControlCenterInfo json parse fail : " + json);
            if (data != null) data.message = [.. (data.message ?? []).Where(ValidateMessage)];
            return data;
        }
        catch (JsonException e)
        {
            Debugger.Error("ControlCenter.ParseControlCenterInfo - JsonDeserializationException - " + e.Message);
            return null;
        }
    }

    static bool IsUsed(Msg msg) => Preferences.HasKey(UsedKey + msg.idx);

    static bool ValidateMessage(Msg? msg)
    {
        // `&&` binds tighter than `||`: a notice is dropped if it's null, or if it has neither an
        // item nor a text. One of the two is enough.
        if (msg == null || string.IsNullOrEmpty(msg.item) && string.IsNullOrEmpty(msg.desc))
        {
            Debugger.Assert(false, "ControlCenter.ValidateMessage item or desc is null");
            return false;
        }
        return !IsUsed(msg);
    }

    // ---- Showing ----

    public static void InvokeMessageCallback(Msg msg)
    {
        // A taker gets the notice without the checks below, and nothing is marked as used unless
        // it calls UseMessage.
        if (OnMessageArrived is { } taker) taker(msg);
        else if (CreateText(msg) is { } text && state.Waiting.Add(msg.idx ?? "")) Flow.Run(() => ShowAlert(msg, text));
    }

    // The notice's text. Returns null if this version can't give its item; the notice then waits for a version that can.
    static string? CreateText(Msg msg)
    {
        var text = Uri.UnescapeDataString(msg.desc ?? "");
        if (string.IsNullOrEmpty(msg.item)) return text;
        if (ContentOf(msg) == null)
        {
            Debugger.Warning($"ControlCenter.ShowMessage nothing to give : {msg}");
            return null;
        }
        var label = msg.source == "shop"
            ? HarrowbyInstance.Instance!.GetShopItemByID(msg.item)!.name
            : HarrowbyInstance.Instance!.GetInventoryItemByID(Named(msg))!.name;
        if (label.Length == 0) label = msg.item;
        if (text.Length > 0) text += "\n";
        // With the text "Hello", the label "Hammer" and an amount of 3, the alert shows "Hello"
        // and below it "Hammer x 3".
        return string.Create(CultureInfo.CurrentCulture, $"{text}{label} x {Grant.ReadAmount(msg.amount)}");
    }

    static async Task ShowAlert(Msg msg, string text)
    {
        await LobbyRest.Come();
        var title = Uri.UnescapeDataString(msg.title ?? "");
        NativeInterface.ShowAlert(title.Length > 0 ? title : "Glintmoor", text, "OK", isConfirmed =>
        {
            // Freed for either answer, so that a dismissed notice can be shown again after the
            // next fetch.
            state.Waiting.Remove(msg.idx ?? "");
            // If the player closes the alert without "OK", the notice comes again later.
            if (isConfirmed) UseMessage(msg);
        });
    }

    // ---- Giving ----

    static string Named(Msg msg) => msg.item == OldCoin ? Goods.Coin : msg.item ?? "";

    /// <summary>
    /// Null means that the item can't be given: the amount is unreadable, the source unknown, or
    /// Grant finds nothing for it. A missing source counts as the inventory.
    /// </summary>
    static Amount[]? ContentOf(Msg msg) => Grant.ReadAmount(msg.amount) is not { } amount ? null : msg.source switch
    {
        null or "" or "inventory" => Grant.OfInventory(Named(msg), amount),
        "shop" => Grant.OfShop(Named(msg), amount),
        _ => null,
    };

    /// <summary>Gives the notice's item, if any, and marks the notice as used in the same write.</summary>
    public static void UseMessage(Msg msg)
    {
        Debugger.Info($"ControlCenter::UseMessage - {msg}");
        // Pushes without an id all share PushId. Marking that as used would block each later one,
        // so they're never marked.
        var hasIndex = msg.idx is { Length: > 0 } and not PushId;
        // Checked again here because a notice can wait long for the lobby, and may have been used
        // by then.
        if (hasIndex && IsUsed(msg)) return;
        // An empty array and null differ: a notice with only a text goes on and is marked as used,
        // while one that can't be given stops here, unmarked.
        Amount[]? things = string.IsNullOrEmpty(msg.item) ? [] : ContentOf(msg);
        if (things == null) return;
        _ = Grant.Give(things, "ControlCenter_" + msg.idx, () =>
        {
            if (hasIndex) Preferences.SetInt(UsedKey + msg.idx, 1);
        });
        LobbyRest.Fly(things);
    }

    // ---- Push messages ----

    static void OnFIRMessageReceived(object? sender, FirebaseMessageArgs args)
    {
        Debugger.Info("ControlCenter::OnFIRMessageReceived - Message Received !!");
        var data = args.Data;
        // Values from the data part are taken as already escaped. A plain notification is escaped
        // here because CreateText and ShowAlert unescape: a typed "A%20B" would otherwise appear
        // as "A B".
        Msg msg = data is { Count: > 0 }
            ? new()
            {
                idx = data.GetValueOrDefault("idx", PushId),
                title = Of("title"),
                desc = Of("desc"),
                source = Of("source"),
                item = Of("item"),
                amount = Of("amount"),
                url = Of("url"),
            }
            : new()
            {
                idx = PushId,
                title = Uri.EscapeDataString(args.NotificationTitle),
                desc = Uri.EscapeDataString(args.NotificationBody),
            };
        // Pushes don't pass through ValidateMessage, so they're checked here, and more strictly:
        // both a title and a text are needed, even if there's an item.
        if (!string.IsNullOrEmpty(msg.title) && !string.IsNullOrEmpty(msg.desc) && (msg.idx == PushId || !IsUsed(msg)))
            InvokeMessageCallback(msg);

        string? Of(string key) => data.GetValueOrDefault(key);
    }

    sealed class State
    {
        public Action<Msg>? MessageArrived;
        public bool isDataDownLoading;

        /// <summary>Ids of the notices that wait for the lobby or for the player's "OK".</summary>
        public readonly HashSet<string> Waiting = [];
    }
}
