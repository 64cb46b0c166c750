global using Tessarn.Engine.Scenes;
global using Tessarn.Engine.Timing;
global using Tessarn.Engine.Graphics;
