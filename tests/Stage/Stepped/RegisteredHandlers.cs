using Vorn.Core;
using Vorn.Net;

// In the root namespace, because tests/Game compiles this file too.
namespace Vorn;

/// <summary>The handlers that this thread's game has registered, each with its message id or command name.</summary>
static class RegisteredHandlers
{
    public static List<(object Key, Delegate Handler)> Network =>
        Of<int, BaseDelegate<int, byte[]>>(NetworkEventManager.Instance);

    public static List<(object Key, Delegate Handler)> LuaNetwork =>
        Of<int, BaseDelegate<int, ByteArray>>(NetworkEventManager.Instance);

    public static List<(object Key, Delegate Handler)> BusMessages =>
        Of<int, BaseDelegate<int, object?>>(NotificationManager.Instance);

    public static List<(object Key, Delegate Handler)> BusCommands =>
        Of<string, BaseDelegate<string>>(NotificationManager.Instance);

    static List<(object, Delegate)> Of<TKey, THandler>(object owner) where TKey : notnull where THandler : Delegate =>
    [
        .. PrivateField.Of<Dictionary<TKey, THandler[]>>(PrivateField.Of<HandlerTable<TKey, THandler>>(owner))
            .SelectMany(static pair => pair.Value.Select(handler => ((object)pair.Key, (Delegate)handler))),
    ];
}
