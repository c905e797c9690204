using Glintmoor.Engine;
using Glintmoor.Engine.Art;

namespace Glintmoor.Tour;

/// <summary>The folder of the pictures. They are written in the background while the next ones are taken.</summary>
public sealed class Album(string folder)
{
    // Limits how many pictures wait for the disk: a large sheet takes 30 MB.
    readonly SemaphoreSlim hands = new(System.Environment.ProcessorCount);
    readonly List<Task> written = [];

    public void Add(string name, Bitmap picture)
    {
        hands.Wait();
        written.Add(Task.Run(() =>
        {
            try { Png.Save(picture, Path.Combine(folder, name + ".png")); }
            finally { hands.Release(); }
        }));
        Console.WriteLine($"  {name}.png");
    }

    /// <summary>Waits until all pictures are written. Throws if one couldn't be.</summary>
    public void Finish() => Task.WaitAll(written);
}
