using System.Runtime.CompilerServices;
using Vorn.Resource;

namespace Vorn.Core;

/// <summary>The root object's lifecycle hooks for the pooled factories. None of them needs Init or Update.</summary>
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
