using System.Runtime.CompilerServices;
using Vorn.Resource;

namespace Vorn.Core;

/// <summary>What the root object steps of the pooled factories. They need neither a start nor a step.</summary>
public sealed class ResFactoryManager
{
    public static ResFactoryManager Instance => Shared.Of<ResFactoryManager>();

    public void Init() { }

    [MethodImpl(CodePatch.Replaceable)]
    public void Update() { }

    public void Reset() => UITextureResFactory.Instance.Reset();

    public void Destroy()
    {
        UITextureResFactory.Instance.Destroy();
        Shared.Forget<ResFactoryManager>();
    }
}
