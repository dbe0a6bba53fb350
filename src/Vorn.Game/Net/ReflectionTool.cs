using Vorn.Core;

namespace Vorn.Net;

/// <summary>Calls methods of game classes by name, on one cached instance per class.</summary>
public sealed class ReflectionTool
{
    readonly Dictionary<Type, object> instances = [];

    public static ReflectionTool Instance => Shared.Of<ReflectionTool>();

    public void Init() => instances.Clear();

    public void Clear() => instances.Clear();

    /// <returns>The method's boolean result; false if the class or method doesn't exist.</returns>
    public bool ReflectMethod(string className, string methodName, params object?[] arguments)
    {
        var type = Array.Find(typeof(ReflectionTool).Assembly.GetTypes(), type => type.Name == className);
        var method = type?.GetMethod(methodName);
        if (method == null) return false;
        if (!instances.TryGetValue(type!, out var instance)) instances[type!] = instance = Activator.CreateInstance(type!)!;
        return method.Invoke(instance, arguments) is true;
    }
}
