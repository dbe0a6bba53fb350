using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Stand-in: the effects that belong on weapons.</summary>
public sealed class FxOnGoDataManager
{
    public static FxOnGoDataManager Instance => Shared.Of<FxOnGoDataManager>();

    public void Init() { }

    public void AddData(string name, StateWithFX[]? stateWithFXArray) { }

    public void ApplyFxOnGO(string name, SceneObject go) { }

    public void RemoveFxFromGO(SceneObject go) { }

    public void LateUpdate() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<FxOnGoDataManager>();
}
