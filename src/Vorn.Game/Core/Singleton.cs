namespace Vorn.Core;

/// <summary>Base class for singleton managers. <see cref="Destroy"/> does not drop the instance.</summary>
public abstract class Singleton<T> where T : class, new()
{
    public static T Instance => Shared.Of<T>();

    public virtual void Init() { }

    public virtual void Destroy() { }
}
