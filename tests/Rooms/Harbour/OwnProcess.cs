using System.Diagnostics;
using Tessarn.Harbour;

namespace Tessarn.Tests.Rooms.Harbour;

/// <summary>The servers as a process of their own, as players have them. It ends by being killed.</summary>
sealed class OwnProcess : IDisposable
{
    readonly Process process;
    readonly string greeting;

    public OwnProcess(string folder, params string[] options)
    {
        process = Process.Start(new ProcessStartInfo("dotnet", [typeof(HarbourServer).Assembly.Location, "--data", folder, .. options])
        {
            RedirectStandardOutput = true,
            // A country that writes its minus otherwise.
            Environment = { ["LC_ALL"] = "sv_SE.UTF-8" },
        })!;
        do greeting = Hear();
        while (!greeting.StartsWith("Harbour is open", StringComparison.Ordinal));
    }

    /// <summary>Where games of this machine come in, unless the servers are open to others.</summary>
    public Uri Address => new(greeting.Split(' ')[^1]);

    /// <summary>The next line that they say.</summary>
    public string Hear() => process.StandardOutput.ReadLine() ?? throw new InvalidOperationException("The servers have ended");

    public void Kill() => process.Kill();

    public void Dispose()
    {
        Kill();
        process.WaitForExit();
        process.Dispose();
    }
}
