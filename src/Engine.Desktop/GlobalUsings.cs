global using Tessarn.Engine.Scenes;
