using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The effects that are registered for one prop template.</summary>
public readonly record struct GoAndFxData(string? name, StateWithFX[]? stateWithFxArray);

/// <summary>An object and the effects that follow it.</summary>
public sealed class GOAndFxInstance(SceneObject go)
{
    public SceneObject go { get; } = go;

    internal List<FxInsWithParent> fxList { get; } = [];
}

/// <param name="offset">In the object's rotated frame.</param>
/// <param name="rotate">Relative to the object's rotation.</param>
readonly record struct FxInsWithParent(EffectLease fx, Vector3 offset, Quaternion rotate);

/// <summary>Gives props such as weapons the effects that their asset record lists, and keeps the effects on them.</summary>
public sealed class FxOnGoDataManager
{
    readonly Dictionary<string, GoAndFxData> fxDataList = [];
    readonly List<GOAndFxInstance> goAndFxInstanceList = [];

    public static FxOnGoDataManager Instance => Shared.Of<FxOnGoDataManager>();

    public void Init() => Reset();

    /// <summary>A name that is already registered is ignored.</summary>
    public void AddData(string? goName, StateWithFX[]? stateWithFXArray)
    {
        if (!string.IsNullOrEmpty(goName)) fxDataList.TryAdd(goName, new GoAndFxData(goName, stateWithFXArray));
    }

    public StateWithFX[]? GetFxArrayByName(string name) => GetInfoByName(name).stateWithFxArray;

    public GoAndFxData GetInfoByName(string name) => fxDataList.GetValueOrDefault(name);

    public GOAndFxInstance? GetInstanceByGO(SceneObject go) => goAndFxInstanceList.Find(carrier => carrier.go == go);

    /// <summary>Starts the effects of the first registered state. A second call for the same object doubles them.</summary>
    public void ApplyFxOnGO(string name, SceneObject go)
    {
        if (GetFxArrayByName(name) is not [{ fxArray: [_, ..] effects }, ..]) return;
        if (GetInstanceByGO(go) is not { } carrier) goAndFxInstanceList.Add(carrier = new GOAndFxInstance(go));
        foreach (var effect in effects)
        {
            var lease = EffectManager.Instance.LeaseSkillEffect(
                effect.fxname, EffectManager.OwnLevel, 0, BindArtEffectVO.Endless);
            carrier.fxList.Add(new FxInsWithParent(lease, effect.offset, Rotation.FromEuler(effect.relateRotate)));
        }
    }

    public void RemoveFxFromGO(SceneObject go)
    {
        if (GetInstanceByGO(go) is not { } carrier) return;
        Stop(carrier);
        goAndFxInstanceList.Remove(carrier);
    }

    /// <summary>Runs after the actors have placed their props.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void LateUpdate()
    {
        foreach (var carrier in goAndFxInstanceList)
        {
            if (!carrier.go.Exists()) continue;
            var anchor = carrier.go.Transform;
            foreach (var (fx, offset, rotate) in carrier.fxList)
            {
                if (fx.Object is not { Transform: var effect }) continue;
                effect.Position = anchor.Position + anchor.ToWorldDirection(offset);
                effect.Rotation = anchor.Rotation * rotate;
            }
        }
    }

    public void Reset()
    {
        fxDataList.Clear();
        goAndFxInstanceList.ForEach(Stop);
        goAndFxInstanceList.Clear();
    }

    public void Destroy()
    {
        Reset();
        Shared.Forget<FxOnGoDataManager>();
    }

    static void Stop(GOAndFxInstance carrier)
    {
        foreach (var effect in carrier.fxList) effect.fx.Stop();
    }
}
