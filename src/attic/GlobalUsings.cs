global using Glintmoor.Game.Navigation;
global using Glintmoor.Game.Platform;
global using Glintmoor.Game.Toolkit;
