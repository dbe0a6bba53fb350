using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// The event bus shared by C# code and scripts. Posting calls the handlers synchronously; an exception skips the remaining
/// handlers. C# code subscribes with <see cref="BusHandlers"/>. Main thread only.
/// </summary>
public sealed class NotificationManager
{
    readonly HandlerTable<int, BaseDelegate<int, object?>> messages = new();
    readonly HandlerTable<string, BaseDelegate<string>> commands = new();

    [ForScripts]
    public static NotificationManager Instance => Shared.Of<NotificationManager>();

    public void Init() { }

    public void AddMessage(ENotificationInfo id, BaseDelegate<int, object?> handler) => AddMessage((int)id, handler);

    [ForScripts]
    public void AddMessage(int id, BaseDelegate<int, object?> handler) => messages.Add(id, handler);

    public void RemoveMessage(ENotificationInfo id, BaseDelegate<int, object?> handler) => RemoveMessage((int)id, handler);

    [ForScripts]
    public void RemoveMessage(int id, BaseDelegate<int, object?> handler) => messages.Remove(id, handler);

    public void PostMessage(ENotificationInfo id, object? argument = null) => PostMessage((int)id, argument);

    public void PostMessage(int id, object? argument = null)
    {
        foreach (var handler in messages[id]) handler(id, argument);
    }

    /// <summary>
    /// A script's PostMessage(id, argument). C# handlers get every number as a double, but scripts get a whole number with all
    /// its digits.
    /// </summary>
    [ForScripts]
    internal int PostMessage(ScriptStack stack)
    {
        var id = (int)stack.Integer(2);
        var argument = stack.Any(3);
        var exact = stack.IsInteger(3) ? stack.Integer(3) : argument;
        foreach (var handler in messages[id]) handler(id, handler.Target is ScriptFunction ? exact : argument);
        return 0;
    }

    [ForScripts]
    public void AddCommand(string name, BaseDelegate<string> handler) => commands.Add(name, handler);

    [ForScripts]
    public void RemoveCommand(string name, BaseDelegate<string> handler) => commands.Remove(name, handler);

    [ForScripts]
    public void PostCommand(string? name)
    {
        if (string.IsNullOrEmpty(name)) return;
        foreach (var handler in commands[name]) handler(name);
    }

    public void Reset()
    {
        messages.Clear();
        commands.Clear();
    }

    public void Destory() // sic
    {
        Reset();
        Shared.Forget<NotificationManager>();
    }
}
