namespace Vorn.Core;

/// <summary>A manager of which there is one. <see cref="Destroy"/> doesn't make it forgotten.</summary>
public abstract class Singleton<T> where T : class, new()
{
    public static T Instance => Shared.Of<T>();

    public virtual void Init() { }

    public virtual void Destroy() { }
}
