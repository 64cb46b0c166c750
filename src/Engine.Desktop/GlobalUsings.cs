global using Tessarn.Engine.Scenes;
global using Tessarn.Engine.Timing;
