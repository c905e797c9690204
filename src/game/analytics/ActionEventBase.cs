using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

/// <summary>How long an event counts: a time after the installation, one day at a time, some days from the installation's midnight, or for ever.</summary>
public enum ActionEventType { INST, DAILY, D7, D10, LT }

/// <summary>Which part of the program counts an event up: the shared platform, or this game.</summary>
public enum CallResponsibility { PLATFORM, STUDIO }

public sealed class ActionEventConfig
{
    public string key = "";
    public int cv30BoundaryValue;
}

/// <summary>Where configurations of the events come from.</summary>
public abstract class ActionEventConfigHelper
{
    public abstract ActionEventConfig[] Configs { get; }
    public abstract event Action<ActionEventConfigHelper> OnFetchComplete;
    public abstract void Init();
}

/// <summary>Counts something over a player's life and logs each milestone that the count passes, once.</summary>
public abstract class ActionEventBase
{
    static readonly TimeSpan timeLimitForDefault = TimeSpan.FromDays(1), timeLimitForD7 = TimeSpan.FromDays(7);
    static readonly TimeSpan timeLimitForD10 = TimeSpan.FromDays(10);
    static DateTime now => World.Current.Clock.Now.DateTime;

    public event Action<string, int>? OnChangeValue, OnResetValue, OnSendEvent;

    public abstract ActionEventType Type { get; }
    public virtual CallResponsibility Responsibility => CallResponsibility.PLATFORM;
    public virtual string? Description => null;
    public abstract string Key { get; }
    public virtual ActionEventConfig? Config { get; set; }
    public virtual int FirstPostfixValue => AllowedPostfixes is [var first, ..] ? first : 0;
    public virtual bool IsSendable => !IsTimeout && !(Type == ActionEventType.INST && !UsePostfix && Value > 1);

    /// <summary>Every change is an event, too.</summary>
    public abstract bool UseSendWithOnChangeValue { get; }
    public virtual TimeSpan TimeLimit => timeLimitForDefault;

    /// <summary>A jump over several milestones logs each of them.</summary>
    public abstract bool UseInterpolation { get; }

    /// <summary>Without interpolation: the highest milestone passed counts, not only an exact hit.</summary>
    public abstract bool UseFitToAllowedPostfix { get; }

    /// <summary>The milestone is part of the event's name.</summary>
    public abstract bool UsePostfix { get; }
    public abstract IReadOnlyList<int> AllowedPostfixes { get; }
    public virtual ANALYTICS_TYPE AnalyticsType => ANALYTICS_TYPE.PIRWICK | ANALYTICS_TYPE.FIREBASE | ANALYTICS_TYPE.APPSFLYER;
    public virtual ANALYTICS_TYPE AnalyticsTypeWithOnChange => ANALYTICS_TYPE.PIRWICK | ANALYTICS_TYPE.FIREBASE;

    public virtual void Start() { }

    /// <summary>Sets the value to 0, but keeps which milestone was logged last.</summary>
    public virtual void Reset()
    {
        Preferences.SetInt(Key + "_Value", 0);
        OnResetValue?.Invoke(Key, 0);
    }

    public int Value
    {
        get => Math.Max(0, Preferences.GetInt(Key + "_Value"));
        set
        {
            Keep("_Value", value);
            OnChangeValue?.Invoke(Key, value);
            if (UseSendWithOnChangeValue) AnalyticsHelper.LogEvent(Key, AnalyticsTypeWithOnChange, value);
        }
    }

    public int SentIndex { get => Math.Max(-1, Preferences.GetInt(Key + "_SentIndex", -1)); set => Keep("_SentIndex", value); }
    public int SendValue { get => Preferences.GetInt(Key + "_SendValue"); set => Keep("_SendValue", value); }
    public string CurrentEventName => UsePostfix ? $"{Key}_{SendValue}" : Key;
    public TimeSpan SinceInstallDate => now - Profile.InstallTime.Date;
    public TimeSpan SinceInstallTime => now - Profile.InstallTime;

    public bool IsTimeout => Type switch
    {
        ActionEventType.DAILY or ActionEventType.LT => false,
        ActionEventType.D7 => SinceInstallDate >= timeLimitForD7,
        ActionEventType.D10 => SinceInstallDate >= timeLimitForD10,
        _ => SinceInstallTime >= TimeLimit,
    };

    // Doesn't save at once, so that no frame waits for the disk: the preferences do so within a second, and at each pause and end.
    void Keep(string end, int value) => Preferences.SetInt(Key + end, value);

    /// <summary>Counts never fall.</summary>
    public void SetValue(int v)
    {
        if (Value >= v) return;
        Value = v;
        CheckAndSend();
    }

    void CheckAndSend()
    {
        if (!IsSendable) return;
        if (!UsePostfix) Send("not use postfix and Send :: ");
        else if (UseInterpolation)
        {
            for (var i = SentIndex + 1; i < AllowedPostfixes.Count && Value >= AllowedPostfixes[i]; i++) SendWithAllowedPostfix(i);
        }
        else if (FindPostfix() is >= 0 and var index) SendWithAllowedPostfix(index);
    }

    int FindPostfix()
    {
        for (var i = AllowedPostfixes.Count - 1; i >= (UseFitToAllowedPostfix ? SentIndex + 1 : 0); i--)
            if (UseFitToAllowedPostfix ? AllowedPostfixes[i] <= Value : AllowedPostfixes[i] == Value) return i;
        return -1;
    }

    void SendWithAllowedPostfix(int index)
    {
        SendValue = AllowedPostfixes[index];
        SentIndex = index;
        Send("SendWithAllowedPostfix :: ");
    }

    void Send(string remark)
    {
        AnalyticsHelper.LogEvent(CurrentEventName, AnalyticsType, 1);
        Debugger.Verbose(remark + CurrentEventName);
        OnSendEvent?.Invoke(Key, Value);
    }
}
