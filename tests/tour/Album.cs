using Glintmoor.Engine;
using Glintmoor.Engine.Art;

namespace Glintmoor.Tour;

/// The folder of the pictures. They are written in the background while the next ones are taken.
public sealed class Album(string folder)
{
    /// Limits how many pictures wait for the disk: a large sheet takes 30 MB.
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

    /// Waits until all pictures are written. Throws if one couldn't be.
    public void Finish() => Task.WaitAll(written);
}
