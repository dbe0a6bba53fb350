using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Holds a singleton component, which <see cref="Shared"/> cannot create without a scene object.</summary>
sealed class SharedComponent<T> where T : Component
{
    T? component;

    /// <summary>Null until it is set, and after the component has been destroyed.</summary>
    public static T? Current
    {
        get => Shared.Of<SharedComponent<T>>().component is var current && current.Exists() ? current : null;
        set => Shared.Of<SharedComponent<T>>().component = value;
    }
}
