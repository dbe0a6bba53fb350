namespace Vorn.Engine;

/// <summary>The platform host: the native part of the mobile app, or a substitute for it.</summary>
public interface IHostShell
{
    /// <summary>Called once, when the program is ready for events.</summary>
    /// <param name="report">Receives events as JSON {msgName, data}. May be called on any thread.</param>
    void Start(Action<string> report);

    /// <summary>Calls a host method by name. Throws for an unknown name.</summary>
    /// <returns>Null, or a string, int, float or bool.</returns>
    object? Call(string method, object?[] arguments);
}

/// <summary>The app's bridge to its platform host. A failed call is logged and returns the default value.</summary>
public sealed class HostShell
{
    readonly App app;
    readonly IHostShell shell;
    Action<string>? receiver;
    bool started;

    internal HostShell(App app, IHostShell shell)
    {
        this.app = app;
        this.shell = shell;
    }

    /// <summary>Receives host events on the main thread. Setting the first receiver starts the host.</summary>
    public Action<string>? Receiver
    {
        get => receiver;
        set
        {
            receiver = value;
            if (started || value == null) return;
            started = true;
            shell.Start(json => app.Post(() => receiver?.Invoke(json)));
        }
    }

    public void Call(string method, params object?[] arguments) => CallChecked(method, arguments, static _ => true);

    /// <typeparam name="T">string, int, float or bool.</typeparam>
    public T? Call<T>(string method, params object?[] arguments) =>
        CallChecked(method, arguments, static value => value is T || (value ?? default(T)) == null)
            is T result ? result : default;

    object? CallChecked(string method, object?[] arguments, Predicate<object?> isValid)
    {
        try
        {
            var value = shell.Call(method, arguments);
            return isValid(value) ? value : throw new InvalidCastException($"it returned '{value}'");
        }
        catch (Exception e)
        {
            app.Log.Error($"Call '{method}' on android main activity failed with error :{e.Message}");
            return null;
        }
    }
}
