namespace Tessarn.Shared.Base;

public enum Levels { All, Finest, Verbose, Finer, Trace, Fine, Debug, Info, Notice, Warn, Error, Severe, Critical, Alert, Fatal, Emergency, Off }
