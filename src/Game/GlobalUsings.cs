global using System.Numerics;
global using Tessarn.Engine.Graphics;
global using Tessarn.Engine.Ocean;
global using Tessarn.Engine.Scenes;
global using Tessarn.Engine.Timing;
global using Tessarn.Shared.Account;
global using Tessarn.Shared.Base;
global using Tessarn.Shared.Tables;
