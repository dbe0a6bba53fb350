namespace Vorn.Core;

/// <summary>
/// Handlers of the event bus that are registered and removed together. Registering twice has no further effect.
/// </summary>
sealed class BusHandlers
{
    public (ENotificationInfo Id, BaseDelegate<int, object?> Handler)[] Messages { get; init; } = [];

    public (string Name, BaseDelegate<string> Handler)[] Commands { get; init; } = [];

    static NotificationManager Bus => NotificationManager.Instance;

    public void Register()
    {
        Remove();
        foreach (var (id, handler) in Messages) Bus.AddMessage(id, handler);
        foreach (var (name, handler) in Commands) Bus.AddCommand(name, handler);
    }

    public void Remove()
    {
        foreach (var (id, handler) in Messages) Bus.RemoveMessage(id, handler);
        foreach (var (name, handler) in Commands) Bus.RemoveCommand(name, handler);
    }
}
