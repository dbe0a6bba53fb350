using Vorn.Core;

namespace Vorn.Net;

/// <summary>Calls methods of the game's own classes by name, each on the one object that it makes of a class.</summary>
public sealed class ReflectionTool
{
    readonly Dictionary<Type, object> instances = [];

    public static ReflectionTool Instance => Shared.Of<ReflectionTool>();

    public void Init() => instances.Clear();

    public void Clear() => instances.Clear();

    /// <returns>What the method says; false when there is no such class or method.</returns>
    public bool ReflectMethod(string className, string methodName, params object?[] arguments)
    {
        var type = Array.Find(typeof(ReflectionTool).Assembly.GetTypes(), type => type.Name == className);
        var method = type?.GetMethod(methodName);
        if (method == null) return false;
        if (!instances.TryGetValue(type!, out var instance)) instances[type!] = instance = Activator.CreateInstance(type!)!;
        return method.Invoke(instance, arguments) is true;
    }
}
