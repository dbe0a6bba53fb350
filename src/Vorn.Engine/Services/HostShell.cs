namespace Vorn.Engine;

/// <summary>What hosts the program: a phone's own part of the game, or what stands in for it.</summary>
public interface IHostShell
{
    /// <summary>Called once, when the program is ready for events.</summary>
    /// <param name="report">Takes events as JSON text {msgName, data}, on any thread.</param>
    void Start(Action<string> report);

    /// <summary>Does one of the things that it knows by name; any other name throws.</summary>
    /// <returns>None, or a text, int, float or bool.</returns>
    object? Call(string method, object?[] arguments);
}

/// <summary>The program's line to its host. A call that fails is logged and answers nothing.</summary>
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

    /// <summary>Takes the host's events on the main thread. The first one that is set lets them begin.</summary>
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

    public void Call(string method, params object?[] arguments) => Ask(method, arguments, static _ => true);

    /// <typeparam name="T">string, int, float or bool.</typeparam>
    public T? Call<T>(string method, params object?[] arguments) =>
        Ask(method, arguments, static answer => answer is T || (answer ?? default(T)) == null) is T result ? result : default;

    object? Ask(string method, object?[] arguments, Predicate<object?> fits)
    {
        try
        {
            var answer = shell.Call(method, arguments);
            return fits(answer) ? answer : throw new InvalidCastException($"it answered '{answer}'");
        }
        catch (Exception e)
        {
            app.Log.Error($"Call '{method}' on android main activity failed with error :{e.Message}");
            return null;
        }
    }
}
