using System.Runtime.InteropServices;
using Glintmoor.Engine;
using Microsoft.Xna.Framework.Audio;
using NVorbis;

namespace Glintmoor.Window;

/// <summary>Music is decoded as it plays: a whole piece would take more memory than all effects together. It loops without a gap.</summary>
sealed class MusicStream : IDisposable
{
    // Parts decoded in advance: two seconds of music, in case the machine stalls.
    const int Ahead = 4;
    const double PartSeconds = .5;

    readonly VorbisReader reader;
    readonly bool loop;
    readonly float[] samples;
    Task<byte[]> next;

    MusicStream(SoundClip clip, bool loop)
    {
        this.loop = loop;
        reader = new VorbisReader(clip.File);
        samples = new float[(int)(reader.SampleRate * PartSeconds) * reader.Channels];
        next = Task.FromResult(Decode());
    }

    /// <summary>Opens a clip in the background and decodes its first part.</summary>
    public static Task<MusicStream> Open(SoundClip clip, bool loop) => Task.Run(() => new MusicStream(clip, loop));

    /// <summary>The sound that plays the music. Made on first use, on the thread that calls `Feed`.</summary>
    public DynamicSoundEffectInstance Sound => field ??= new DynamicSoundEffectInstance(reader.SampleRate, (AudioChannels)reader.Channels);

    public bool IsOver => next.IsCompleted && (next.IsFaulted || next.Result.Length == 0) && Sound.PendingBufferCount == 0;

    /// <summary>Hands over what has been decoded since the last time.</summary>
    public void Feed()
    {
        while (Sound.PendingBufferCount < Ahead && next is { IsCompletedSuccessfully: true, Result.Length: > 0 })
        {
            Sound.SubmitBuffer(next.Result);
            next = Task.Run(Decode);
        }
    }

    // Nothing when the piece has ended.
    byte[] Decode()
    {
        var count = 0;
        for (var turns = 0; count < samples.Length && turns < 2;)
        {
            var read = reader.ReadSamples(samples, count, samples.Length - count);
            count += read;
            if (read > 0) continue;
            if (!loop) break;
            reader.SeekTo(0);
            turns++;
        }
        return Pcm(samples.AsSpan(0, count));
    }

    public static byte[] Pcm(ReadOnlySpan<float> samples)
    {
        var pcm = new byte[samples.Length * sizeof(short)];
        var words = MemoryMarshal.Cast<byte, short>(pcm.AsSpan());
        for (var i = 0; i < words.Length; i++) words[i] = (short)(Math.Clamp(samples[i], -1, 1) * short.MaxValue);
        return pcm;
    }

    /// <summary>Closes the file. `SoundDevice` disposes the sound itself.</summary>
    public void Dispose() => next.ContinueWith(_ => reader.Dispose());
}
