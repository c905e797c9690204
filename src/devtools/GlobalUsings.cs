global using Glintmoor.Game.Frame;
global using Glintmoor.Game.Lobby;
global using Glintmoor.Game.Monetization;
global using Glintmoor.Game.Navigation;
global using Glintmoor.Game.Platform;
global using Glintmoor.Game.Session.Reports;
global using Glintmoor.Game.Toolkit;
global using Vantle = Glintmoor.Game.Teams.Service;
