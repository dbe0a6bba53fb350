using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The info record of an effect: names its template and the bundles that the template needs.</summary>
public sealed class FxAndDepSO : Asset
{
    public PrefabAndDependRes prefabAndDependRes = new();
}
