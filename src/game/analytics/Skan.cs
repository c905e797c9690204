/*
 * Measures how long the game was open and logs a growing number for it during the first 24 hours
 * after the installation. Skan's loop asks PlayedSeconds each second and sends the numbers that
 * are due, while the preferences remember where to go on after a restart.
 */
using System.Globalization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Analytics;

/// <summary>The seconds for which the game was open since its installation. Pauses don't count.</summary>
public sealed class PlayedSeconds : IApplicationEventListener
{
    const string Key = "24SessionTime";
    static double now => World.Current.Clock.RealTime;
    double since = now;

    public PlayedSeconds() => ApplicationEventHelper.AddListener(this);

    public float Total => Preferences.GetFloat(Key) + (float)(now - since);
    public int callbackOrder => 0;
    public void OnFocus(bool focused) { }
    public void OnQuit() { }

    public void OnPause(bool paused)
    {
        // Total must be read before `since` moves, or the stretch just played would be lost.
        if (paused) Preferences.SetFloat(Key, Total);
        since = now;
    }
}

/// <summary>Like `FirstDayPlayTimeEvent`, but goes on from the number that older versions have sent last.</summary>
public sealed class Skan
{
    /// <summary>
    /// Under Key lies the number to send next, not the last one sent.
    /// </summary>
    const string Key = "ConversionValue", EventName = "AEO_SKAN_";
    const int Highest = 63;
    readonly PlayedSeconds played = new();

    public static void Begin() => _ = new Skan();

    Skan()
    {
        Debugger.Verbose("ConversionValue: Begin");
        if (!Preferences.HasKey(Key)) SendConversionValue(0);
        Flow.Run(Watch);
    }

    async Task Watch()
    {
        while (Check()) await Wait.Seconds(1);
    }

    bool Check()
    {
        if ((World.Current.Clock.Now.DateTime - Profile.InstallTime).TotalHours > 24) return false;
        var value = Math.Min(FirstDayPlayTimeEvent.GetPlayConversionValue(played.Total), Highest);
        // With 4 saved and a value of 6, this sends 4, 5 and 6 and leaves 7. After 63 it leaves
        // 64, which ends the loop in Watch.
        for (var next = Preferences.GetInt(Key, 1); next <= value; next++) SendConversionValue(next);
        return Preferences.GetInt(Key, 1) <= Highest;
    }

    public static void SendConversionValue(int value)
    {
        var name = EventName + value.ToString(CultureInfo.InvariantCulture);
        Debugger.Verbose("ConversionValue: " + name);
        AnalyticsHelper.LogEvent(name, ANALYTICS_TYPE.PIRWICK | ANALYTICS_TYPE.FIREBASE | ANALYTICS_TYPE.APPSFLYER, 1);
        Preferences.SetInt(Key, value + 1);
    }
}
