using log4net.Appender;

namespace Tessarn.Harbour;

/// <summary>What went wrong in the servers, in a file of their data folder that never grows large: nobody sees their console.</summary>
sealed class ErrorLog(string folder) : ILoggerProvider, ILogger
{
    readonly RollingFileAppender file = PrologUtil.BoundedFile(Path.Combine(folder, "harbour.log"), "%date %message%n");

    public void Write(string message) => file.DoAppend(PrologUtil.CreateEvent(typeof(ErrorLog), Levels.Error, message, null));

    public ILogger CreateLogger(string categoryName) => this;
    public IDisposable? BeginScope<TState>(TState state) where TState : notnull => null;
    public bool IsEnabled(LogLevel logLevel) => logLevel >= LogLevel.Error;

    public void Log<TState>(LogLevel logLevel, EventId eventId, TState state, Exception? exception, Func<TState, Exception?, string> formatter)
    {
        if (IsEnabled(logLevel)) Write(formatter(state, exception) + (exception == null ? "" : "\n" + exception));
    }

    public void Dispose() => file.Close();
}
