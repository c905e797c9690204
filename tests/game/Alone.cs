namespace Glintmoor.Game.Tests;

/// Weeks that pass in seconds: the services answer in real time, and need the machine for themselves.
[CollectionDefinition("Alone", DisableParallelization = true)]
public sealed class Alone;
