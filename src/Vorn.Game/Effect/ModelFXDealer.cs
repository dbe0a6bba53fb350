using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Stand-in: the standing effects of an entity, bound to a model's bones.</summary>
public sealed class ModelFXDealer
{
    public ModelFXDealer(Transform model, EntityVO entityVO, float size) { }

    public void OnDelayUpdate() { }

    public void OnDestroy() { }
}
