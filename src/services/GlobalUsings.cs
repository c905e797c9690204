global using Glintmoor.Services.Foundation;
