global using Tessarn.Engine.Desktop.Drawing;
global using Tessarn.Engine.Scenes;
