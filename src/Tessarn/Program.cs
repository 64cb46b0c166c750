using System.Globalization;
using Tessarn.Engine.Desktop;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Engine.Timing;
using Tessarn.Game.Core;
using Tessarn.Harbour;

// Before anything is parsed: numbers in the game's files are written the same way in every country.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("en-US");

var content = Content.Default();
LaunchSettings settings;
try { settings = LaunchSettings.Read(content, args); }
catch (ArgumentException fault)
{
    Console.Error.WriteLine(fault.Message);
    return 2;
}

HarbourServer? harbour = null;
GameConfig.FindOwnServers = async () =>
{
    harbour ??= await HarbourServer.Start(new HarbourOptions { DataFolder = Path.Combine(settings.DataFolder, "harbour") });
    return harbour.Address;
};

LaunchSettings.Current = settings;
ComponentTypes.Register(typeof(LaunchSettings).Assembly);
var stage = new Stage(Clock.Live(), content);
using (var window = GameWindow.Open(stage, "Tessarn"))
{
    stage.LoadScene(settings.scene);
    window.Run();
}
if (harbour != null) await harbour.DisposeAsync();
return 0;
