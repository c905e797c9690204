namespace Glintmoor.Game.Toolkit;

/// <summary>A module with the data that it's made from, and the listeners that it tells of changes.</summary>
public interface ISimpleModule<TInitializer, TListener>
{
    TInitializer Initializer { get; }
    List<TListener> Listeners { get; }
}
