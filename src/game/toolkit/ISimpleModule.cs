namespace Glintmoor.Game.Toolkit;

/// A small module of its own: what it's made from, and who hears of it.
public interface ISimpleModule<TInitializer, TListener>
{
    TInitializer Initializer { get; }
    List<TListener> Listeners { get; }
}
