using log4net.Appender;
using log4net.Core;

namespace Tessarn.Shared.Base.Spare;

/// <summary>Writes to the console what others than <see cref="Outlog"/> log: that one does so itself.</summary>
public sealed class DebugConsoleAppender : AppenderComponent, IAppender
{
    public override IAppender Appender => this;
    string IAppender.Name { get => Object.Name; set { } }

    public override void Init() { }
    public void Close() { }

    public void DoAppend(LoggingEvent loggingEvent)
    {
        if (loggingEvent.Level! >= PrologUtil.GetLevel(Threshold)) Console.Error.WriteLine(loggingEvent.RenderedMessage);
    }
}
