namespace Vorn.Core;

/// <summary>Connects the log to <see cref="Consult"/>, which sends errors to the web back end.</summary>
static class ErrorReporting
{
    public static void Start()
    {
        Consult.Begin();
        LogTargets.Current.Reporter = Consult.AddNetString;
        CustomDebug.Init();
    }
}
