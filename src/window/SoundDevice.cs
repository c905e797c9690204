using System.Collections.Concurrent;
using Glintmoor.Engine;
using Microsoft.Xna.Framework.Audio;
using NVorbis;

namespace Glintmoor.Window;

/// <summary>Makes a world's sounds heard. Files are decoded in the background; music loops without a gap.</summary>
sealed class SoundDevice : ISoundDevice, IDisposable
{
    const int MostEffects = 12;
    const double SameClipGap = .04, LateEffect = .15, MusicLength = 20;

    static readonly TimeSpan afterStart = TimeSpan.FromSeconds(1);

    readonly SoundOutput output;

    // The sound library opens the card with its first sound, and would open it twice for two threads at once.
    readonly Task card = Task.Run(SoundEffect.Initialize);
    readonly ConcurrentDictionary<SoundClip, Task<SoundEffect?>> effects = new();
    readonly Dictionary<SoundClip, double> lastStarts = [];
    readonly List<Voice> voices = [];
    readonly System.Diagnostics.Stopwatch watch = System.Diagnostics.Stopwatch.StartNew();
    double lastUpdate;
    float duck = 1;
    bool silent, held;

    sealed record Voice(SoundPlayer Player, SoundClip Clip, double Asked)
    {
        public SoundEffectInstance? Sound { get; set; }
        public Task<MusicStream>? Music { get; } = Clip.Length > MusicLength ? MusicStream.Open(Clip, Player.Loop) : null;
        public bool IsMusic => Music != null;
    }

    public SoundDevice(SoundOutput output)
    {
        this.output = output;
        // Short sounds are decoded in advance, since they answer clicks; music only when it's played. The delay leaves the
        // processor to the first screen.
        Prepared = Task.Run(async () =>
        {
            await Task.Delay(afterStart);
            foreach (var name in SoundClip.AllNames)
                if (SoundClip.Find(name) is { Length: < MusicLength } clip) await Load(clip);
        });
    }

    /// <summary>Ends once all short sounds are decoded.</summary>
    public Task Prepared { get; }

    /// <summary>How many sounds are really playing.</summary>
    public int Audible => voices.Count(static v => v.Sound != null);

    double Now => watch.Elapsed.TotalSeconds;

    Task<SoundEffect?> Load(SoundClip clip) => effects.GetOrAdd(clip, key => Task.Run(() => Decode(key)));

    SoundEffect? Decode(SoundClip clip)
    {
        if (silent) return null;
        try
        {
            using var reader = new VorbisReader(clip.File);
            var samples = new float[reader.TotalSamples * reader.Channels];
            var count = 0;
            while (count < samples.Length)
            {
                var read = reader.ReadSamples(samples, count, Math.Min(1 << 16, samples.Length - count));
                if (read <= 0) break;
                count += read;
            }
            card.GetAwaiter().GetResult();
            return new SoundEffect(MusicStream.Pcm(samples.AsSpan(0, count)), reader.SampleRate, (AudioChannels)reader.Channels);
        }
        catch (Exception e)
        {
            // Without a working sound card the game goes on in silence.
            silent |= e is NoAudioHardwareException;
            return null;
        }
    }

    // ---- What the world asks for ----

    public void Start(SoundPlayer player)
    {
        if (silent || player.Clip is not { } clip) return;
        Stop(player);
        var now = Now;
        if (!player.Loop)
        {
            // Equal copies at the same moment would only be louder.
            if (lastStarts.TryGetValue(clip, out var last) && now - last < SameClipGap) return;
            lastStarts[clip] = now;
            if (voices.Count(static v => !v.IsMusic) >= MostEffects) End(voices.FindIndex(static v => !v.IsMusic));
        }
        var voice = new Voice(player, clip, now);
        voices.Add(voice);
        Begin(voice);
    }

    public void Stop(SoundPlayer player)
    {
        var at = voices.FindIndex(v => v.Player == player);
        if (at >= 0) End(at);
    }

    public void Change(SoundPlayer player)
    {
        foreach (var voice in voices)
            if (voice.Player == player) Set(voice);
    }

    /// <summary>A minimised game is silent too.</summary>
    public void Hold(bool held)
    {
        this.held = held;
        foreach (var voice in voices) Set(voice);
    }

    /// <summary>Called once a frame. Starts sounds that have been decoded, lowers the music under fanfares, and removes sounds that have ended.</summary>
    public void Update()
    {
        var now = Now;
        var passed = (float)(now - lastUpdate);
        lastUpdate = now;
        var before = duck;
        var aim = 1f;
        for (var i = voices.Count - 1; i >= 0; i--)
        {
            var voice = voices[i];
            if (voice.Sound == null) Begin(voice);
            else voice.Music?.Result.Feed();
            if (IsOver(voice, now)) End(i);
            else if (voice.Sound != null) aim = Math.Min(aim, MusicUnder(voice.Clip.Name));
        }
        duck = aim < duck ? Math.Max(aim, duck - passed / .15f) : Math.Min(aim, duck + passed / .8f);
        if (duck == before) return;
        foreach (var voice in voices)
            if (voice.IsMusic) Set(voice);
    }

    static bool IsOver(Voice voice, double now) => voice.Sound is { } sound
        ? voice.Music?.Result.IsOver ?? sound.State == SoundState.Stopped
        : !voice.Player.Loop && !voice.IsMusic && now - voice.Asked > LateEffect;

    // The music's volume while a sound plays: 8 dB less under sounds for the end of a level or a reward, 3 dB less under explosions.
    static float MusicUnder(string name) => name switch
    {
        "clear" or "bonus_time" or "gameover" or "outofmove" => .4f,
        "giftbox_reward" or "booster_unlock" or "done_puzzles" or "Christmas_buyMagicTicket" => .4f,
        "bomb" or "rainbow" or "starAchieved3" or "timebomb_explode" => .71f,
        _ => 1,
    };

    void Begin(Voice voice)
    {
        if (silent || !card.IsCompleted) return;
        try
        {
            if (voice.Music is { } music)
            {
                if (!music.IsCompletedSuccessfully) return;
                voice.Sound = music.Result.Sound;
                music.Result.Feed();
            }
            else
            {
                if (Load(voice.Clip) is not { IsCompleted: true, Result: { } effect }) return;
                voice.Sound = effect.CreateInstance();
                voice.Sound.IsLooped = voice.Player.Loop;
            }
            Set(voice);
            // `Set` runs again after this: if the game is paused, the sound has to be, too, and only a playing sound can be paused.
            voice.Sound.Play();
            Set(voice);
        }
        catch (InstancePlayLimitException) { voice.Sound = null; }
        catch (NoAudioHardwareException) { silent = true; }
    }

    void Set(Voice voice)
    {
        if (voice.Sound is not { } sound) return;
        sound.Volume = Math.Clamp(voice.Player.Volume * output.Volume * output.DeviceVolume * (voice.IsMusic ? duck : 1), 0, 1);
        sound.Pitch = Math.Clamp(MathF.Log2(Math.Max(voice.Player.Pitch, .01f)), -1, 1);
        var quiet = held || output.IsPaused;
        if (quiet && sound.State == SoundState.Playing) sound.Pause();
        else if (!quiet && sound.State == SoundState.Paused) sound.Resume();
    }

    void End(int index)
    {
        voices[index].Sound?.Dispose();
        voices[index].Music?.ContinueWith(static music => music.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
        voices.RemoveAt(index);
    }

    public void Dispose()
    {
        silent = true;
        while (voices.Count > 0) End(0);
        foreach (var effect in effects.Values)
            if (effect.IsCompletedSuccessfully) effect.Result?.Dispose();
    }
}
