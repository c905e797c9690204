/*
 * Plays sounds and music by clip name. Each name gets one ClipInfo, made by Find at first use,
 * which holds the players for that clip and reuses idle ones. Music goes through the same
 * ClipInfos, but PlayBGM also notes them by channel, so that tracks can be faded, replaced and
 * stopped separately from the other sounds. Fades are tweens with an id per channel or clip, by
 * which a later call finishes the earlier fade before it begins its own.
 */
using Glintmoor.Engine;

namespace Glintmoor.Game.Toolkit;

/// <summary>The sound players behind <see cref="VoskSoundHelper"/>. A clip can play several times at once, up to its `MaxChannel`.</summary>
public sealed class VoskSound
{
    public static VoskSound Instance => World.Current.Get<VoskSound>();

    readonly Dictionary<string, ClipInfo> clipDic = [];
    /// <summary>
    /// The index is the channel. Playing first on channel 2 leaves null at 0 and 1. A stopped track
    /// keeps its place.
    /// </summary>
    readonly List<ClipInfo?> clipsForBGM = [];

    /// <summary>Whether a warning is logged when a sound is left out because all players of its clip are busy.</summary>
    public bool warnOnSkip { get; set; }

    /// <summary>A clip with the players that play it.</summary>
    public sealed class ClipInfo(SoundClip clip)
    {
        readonly List<SoundPlayer> sources = [];
        /// <summary>
        /// 0 means no limit.
        /// </summary>
        int maxCnt;

        public string Name => clip.Name;
        /// <summary>
        /// A player at volume 0 counts as silent here, even while it runs.
        /// </summary>
        public bool IsPlaying => sources.Exists(s => s.Volume > 0 && s.IsPlaying);
        public SoundPlayer? First => sources.Count > 0 ? sources[0] : null;

        public int MaxChannel => maxCnt;

        public bool Play(float volume, bool loop, float pitch)
        {
            var source = sources.Find(s => !s.IsPlaying);
            if (source == null)
            {
                if (maxCnt > 0 && sources.Count >= maxCnt) return false;
                sources.Add(source = new SoundPlayer());
            }
            source.Clip = clip;
            source.Loop = loop;
            source.Volume = volume;
            source.Pitch = pitch;
            source.Play();
            return true;
        }

        /// <summary>
        /// Creates the missing players ahead: with one player, a `max` of 3 adds two. A lower `max`
        /// removes none.
        /// </summary>
        public void SetMaxChannel(int max)
        {
            maxCnt = max;
            while (sources.Count < max) sources.Add(new SoundPlayer { Volume = 0 });
        }

        public void Stop()
        {
            foreach (var source in sources)
            {
                if (!source.IsPlaying) continue;
                source.Volume = 0;
                source.Stop();
            }
        }

        public void SetPitch(float pitch)
        {
            foreach (var source in sources) source.Pitch = pitch;
        }

        public void SetVolume(float volume)
        {
            foreach (var source in sources) source.Volume = volume;
        }
    }

    /// <summary>
    /// A name that isn't found isn't remembered, so the next call searches again.
    /// </summary>
    public ClipInfo? Find(string name)
    {
        if (clipDic.TryGetValue(name, out var known)) return known;
        if (SoundClip.Find(name) is { } clip) return clipDic[name] = new ClipInfo(clip);
        Debugger.Assert(false, $"Can't found audio clip - {name}");
        return null;
    }

    public void Play(string name, float volume, bool loop, float pitch)
    {
        if (Find(name) is { } clip && !clip.Play(volume, loop, pitch) && warnOnSkip)
            Log.Warning($"VoskSoundHelper : ChannelCount({clip.MaxChannel}) for clip[{name}] exceeded. skipping..");
    }

    /// <summary>Makes a clip higher and faster (above 1), or lower and slower. With `useFade` it changes within half a second.</summary>
    public void SetPitch(string clipName, float amount, bool useFade)
    {
        if (Find(clipName) is not { } clip) return;
        var id = "SetPitch_" + clipName;
        // Ends an earlier fade of this clip first, otherwise both would write the pitch.
        Tweens.Current.Complete(id);
        if (!useFade) clip.SetPitch(amount);
        else if (clip.First is { } source) TweenVerbs.Value(() => source.Pitch, clip.SetPitch, amount, .5).SetEase(Ease.Linear).SetId(id);
    }

    public void StopAll()
    {
        foreach (var info in clipDic.Values) info.Stop();
    }

    /// <summary>
    /// Leaves out clips that hold a music channel. It changes existing players only; a later Play
    /// sets its own volume.
    /// </summary>
    public void SetVolumeSFX(float volume)
    {
        foreach (var info in clipDic.Values)
            if (!clipsForBGM.Contains(info)) info.SetVolume(volume);
    }

    public void SetVolumeBGM(float volume)
    {
        foreach (var track in clipsForBGM)
            if (track?.First is { } source) source.Volume = volume;
    }

    // ---- Music ----

    public void PlayBGM(string clipName, float volume, int channel, bool loop, bool useFade)
    {
        // The player listens to other music on this device, so the game plays none.
        if (NativeInterface.IsMusicPlaying()) return;
        while (clipsForBGM.Count <= channel) clipsForBGM.Add(null);
        var previous = clipsForBGM[channel];
        if (Find(clipName) is not { } next)
        {
            Debugger.LogError($"VoskSound.PlayBGM fail : clip not found {clipName}");
            return;
        }
        clipsForBGM[channel] = next;
        // Without callbacks, so that an interrupted change doesn't still start the track that was
        // just replaced.
        Tweens.Current.Complete(Fade(channel), callbacks: false);
        if (!useFade)
        {
            // Stopping comes first: if the same clip starts again, its player is then idle and can
            // be reused, even with a limit of 1.
            previous?.Stop();
            next.Play(volume, loop, 1);
            return;
        }
        var wasPlaying = previous is { IsPlaying: true };
        var change = TweenVerbs.Sequence();
        // The old track fades for 0.5 s, then 0.3 s pass, so the new one starts at 0.8 s, at full
        // volume. If nothing was playing, it starts without this delay.
        if (wasPlaying) change.Append(VolumeTo(previous!, 0, .5)).AppendInterval(.3);
        change.AppendCallback(() => next.Play(volume, loop, 1)).AppendInterval(.5);
        // Skipped for the same clip, as Stop would also silence what has just begun.
        if (wasPlaying && previous != next) change.AppendCallback(previous!.Stop);
        change.SetId(Fade(channel));
    }

    static string Fade(int channel) => $"BGM_Fade_{channel}";

    /// <summary>
    /// Needs a track that has a player; callers make sure of it by checking IsPlaying.
    /// </summary>
    static Tween VolumeTo(ClipInfo track, float volume, double seconds) =>
        TweenVerbs.Value(() => track.First!.Volume, v => track.First!.Volume = v, volume, seconds).SetEase(Ease.Linear);

    public void StopBGM(int channel, bool useFade, double fadeTime)
    {
        if (channel >= clipsForBGM.Count || clipsForBGM[channel] is not { IsPlaying: true } track) return;
        Tweens.Current.Complete(Fade(channel), callbacks: false);
        if (useFade) TweenVerbs.Sequence().Append(VolumeTo(track, 0, fadeTime)).AppendCallback(track.Stop).SetId(Fade(channel));
        else track.Stop();
    }

    public void StopBGMAll(bool useFade)
    {
        for (var channel = 0; channel < clipsForBGM.Count; channel++) StopBGM(channel, useFade, .5);
    }

    /// <summary>
    /// Reads channel 0 only, but sets the volume of every channel's track.
    /// </summary>
    public float VolumeOfBGM
    {
        get => clipsForBGM.Count > 0 ? clipsForBGM[0]?.First?.Volume ?? 0 : 0;
        set => SetVolumeBGM(value);
    }

    public bool IsPlayingBGM(int channel) => channel < clipsForBGM.Count && clipsForBGM[channel] is { IsPlaying: true };
}
