using System.Buffers.Binary;
using System.Collections.Concurrent;

namespace Glintmoor.Engine;

/// <summary>A sound file under assets/sounds. Several `SoundPlayer`s may share a clip.</summary>
public sealed class SoundClip
{
    static readonly ConcurrentDictionary<string, SoundClip?> known = new();

    readonly Lazy<double> length;

    SoundClip(string name, string file)
    {
        Name = name;
        File = file;
        length = new(() => Measure(file));
    }

    public string Name { get; }
    public string File { get; }

    /// <summary>Seconds, also without a sound card.</summary>
    public double Length => length.Value;

    public static IEnumerable<string> AllNames =>
        Directory.EnumerateFiles(Assets.Folder("sounds"), "*.ogg")
            .Select(f => Path.GetFileNameWithoutExtension(f)!)
            .Order(StringComparer.Ordinal);

    public static SoundClip? Find(string name) => known.GetOrAdd(name, static name =>
    {
        var file = Path.Combine(Assets.Folder("sounds"), name + ".ogg");
        return System.IO.File.Exists(file) ? new SoundClip(name, file) : null;
    });

    // An Ogg file's last page tells how many samples come before its end; its first packet tells their rate.
    static double Measure(string file)
    {
        var bytes = System.IO.File.ReadAllBytes(file).AsSpan();
        var start = bytes.IndexOf("\x01vorbis"u8);
        var last = bytes.LastIndexOf("OggS"u8);
        if (start < 0 || last < 0) return 0;
        var samples = BinaryPrimitives.ReadInt64LittleEndian(bytes[(last + 6)..]);
        var rate = BinaryPrimitives.ReadInt32LittleEndian(bytes[(start + 12)..]);
        return samples / (double)rate;
    }
}

/// <summary>Plays sounds on the machine. Without a device clips are silent, but last as long as otherwise.</summary>
public interface ISoundDevice
{
    void Start(SoundPlayer player);
    void Stop(SoundPlayer player);
    void Change(SoundPlayer player);
}

/// <summary>Volume and pause of everything, and the device behind it.</summary>
public sealed class SoundOutput
{
    public static SoundOutput Current => World.Current.Get<SoundOutput>();

    readonly List<SoundPlayer> players = [];
    readonly Clock clock = World.Current.Clock;
    double pausedAt, pausedFor;

    /// <summary>Clock of all sounds, in seconds. It stands still while the output is paused.</summary>
    internal double Time => (IsPaused ? pausedAt : clock.RealTime) - pausedFor;

    /// <summary>A new device takes over what plays already.</summary>
    public ISoundDevice? Device
    {
        get;
        set
        {
            field = value;
            foreach (var player in players)
                if (player.IsPlaying) value?.Start(player);
        }
    }

    internal List<SoundPlayer> Players => players;

    public float Volume
    {
        get;
        set
        {
            field = value;
            ChangeAll();
        }
    } = 1;

    public bool IsPaused
    {
        get;
        set
        {
            if (field == value) return;
            if (value) pausedAt = clock.RealTime;
            else pausedFor += clock.RealTime - pausedAt;
            field = value;
            ChangeAll();
        }
    }

    /// <summary>The device's own volume, from 0 to 1, multiplied with `Volume`.</summary>
    public float DeviceVolume
    {
        get;
        set
        {
            field = value;
            ChangeAll();
        }
    } = 1;

    void ChangeAll()
    {
        foreach (var player in players) Device?.Change(player);
    }
}

/// <summary>Plays one clip at a time.</summary>
public sealed class SoundPlayer
{
    readonly SoundOutput output = SoundOutput.Current;
    double started;
    bool playing;

    public SoundPlayer() => output.Players.Add(this);

    public SoundClip? Clip { get; set; }
    public bool Loop { get; set; }

    public float Volume
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            output.Device?.Change(this);
        }
    } = 1;

    public float Pitch
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            output.Device?.Change(this);
        }
    } = 1;

    public bool IsPlaying => playing && (Loop || output.Time - started < Clip!.Length / Math.Max(.01f, Pitch));

    public void Play()
    {
        if (Clip == null) return;
        playing = true;
        started = output.Time;
        output.Device?.Start(this);
    }

    public void Stop()
    {
        if (playing) output.Device?.Stop(this);
        playing = false;
    }
}
