/*
 * Passes requests for clips, music and vibration on to `VoskSound` and `Vibration`, as far as the
 * player's saved switches and volumes let them through. These live in a `Settings` object taken
 * from `World.Current`, which reads them from `Preferences` when it's created. A clip or a track
 * gets its volume when it starts; later changes reach `VoskSound` through the volume setters,
 * which act only if the value differs from the stored one.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>Plays clips by name, and one track of music on each channel, as the player's settings allow.</summary>
public static class VoskSoundHelper
{
    static VoskSound sound => VoskSound.Instance;
    static Settings settings => World.Current.Get<Settings>();

    public static bool EnableSFX { get => settings.SFX.On; set => settings.SFX.Turn(value); }

    public static bool EnableBGM
    {
        get => settings.BGM.On;
        set
        {
            // Turning music off also stops what is playing, but turning it on starts nothing:
            // `PlayBGM` drops requests while it's off, so the caller has to ask again.
            if (settings.BGM.Turn(value) && !value) StopBGMAll();
        }
    }

    public static bool EnableHaptic { get => settings.Haptic.On; set => settings.Haptic.Turn(value); }

    public static float VolumeMaster
    {
        get => settings.Master.Value;
        set
        {
            if (settings.Master.Set(value)) SoundOutput.Current.Volume = value;
        }
    }

    public static float VolumeSFX
    {
        get => settings.Effects.Value;
        set
        {
            if (settings.Effects.Set(value)) sound.SetVolumeSFX(value);
        }
    }

    public static float VolumeBGM
    {
        get => settings.Music.Value;
        set
        {
            if (settings.Music.Set(value)) sound.SetVolumeBGM(value);
        }
    }

    /// <summary>
    /// Four arguments fit only the overload with a volume, so this doesn't call itself.
    /// </summary>
    public static void Play(string clipName, bool loop = false, float pitch = 1) => Play(clipName, 1, loop, pitch);

    public static void Play(string clipName, float volume, bool loop = false, float pitch = 1)
    {
        // With effects off, or in a world that isn't watched, the request is dropped and not kept
        // for later. The two volumes multiply: .5 from the settings and .8 from the caller give
        // .4.
        if (EnableSFX && World.Current.IsWatched) sound.Play(clipName, VolumeSFX * volume, loop, pitch);
    }

    /// <summary>Plays the clip unless it's still playing.</summary>
    public static void PlayOnce(string clipName, float volume = 1, bool loop = false, float pitch = 1)
    {
        if (!IsPlaying(clipName)) Play(clipName, volume, loop, pitch);
    }

    /// <summary>
    /// A clip that `Find` doesn't return counts as not playing, so `PlayOnce` goes ahead with it.
    /// </summary>
    public static bool IsPlaying(string clipName) => sound.Find(clipName)?.IsPlaying ?? false;
    public static void Stop(string clipName) => sound.Find(clipName)?.Stop();
    public static void StopAll() => sound.StopAll();
    public static void SetMaxChannelForClip(string clipName, int maxChn) => sound.Find(clipName)?.SetMaxChannel(maxChn);

    public static void PlayBGM(string clipName, int channel = 0, bool loop = true, bool useFade = true)
    {
        if (EnableBGM) sound.PlayBGM(clipName, VolumeBGM, channel, loop, useFade);
    }

    public static void StopBGM(int channel = 0, bool useFade = true, float fadeTime = .5f) => sound.StopBGM(channel, useFade, fadeTime);
    public static void StopBGMAll(bool useFade = true) => sound.StopBGMAll(useFade);
    public static bool IsPlayingBGM(int channel = 0) => sound.IsPlayingBGM(channel);

    public static void Vibrate(long androidMillisecs, Vibration.IOSVibrationType iosVibrationType = Vibration.IOSVibrationType.LIGHT)
    {
        if (EnableHaptic && Vibration.Instance.IsHapticSupported) Vibration.Instance.Vibrate(androidMillisecs, iosVibrationType);
    }

    // The six settings, read once and saved whenever one changes.
    sealed class Settings
    {
        public readonly Choice SFX = new("Sound.enableSFX"), BGM = new("Sound.enableBGM"), Haptic = new("Sound.enableHaptic");
        public readonly Level Master = new("Sound.volumeMaster"), Effects = new("Sound.volumeSFX"), Music = new("Sound.volumeBGM");

        /// <summary>
        /// The setter sends the master volume only on a change, so the saved one has to reach the
        /// output here.
        /// </summary>
        public Settings() => SoundOutput.Current.Volume = Master.Value;
    }

    sealed class Choice(string key)
    {
        public bool On { get; private set; } = Preferences.GetInt(key, 1) == 1;

        /// <summary>
        /// True only if the switch moved, which is how `EnableBGM` knows whether there is music to
        /// stop.
        /// </summary>
        public bool Turn(bool on)
        {
            if (on == On) return false;
            On = on;
            Preferences.SetInt(key, on ? 1 : 0);
            return true;
        }
    }

    sealed class Level(string key)
    {
        /// <summary>
        /// A level that was never saved counts as 1, and a saved one outside 0 to 1 moves to the
        /// nearer end: 1.7 becomes 1.
        /// </summary>
        public float Value { get; private set; } = Math.Clamp(Preferences.GetFloat(key, 1), 0, 1);

        public bool Set(float value)
        {
            if (value == Value) return false;
            Value = value;
            Preferences.SetFloat(key, value);
            return true;
        }
    }
}
