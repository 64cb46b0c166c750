global using Tessarn.Engine.Graphics;
global using Tessarn.Engine.Ocean;
global using Tessarn.Engine.Scenes;
global using Tessarn.Engine.Timing;
