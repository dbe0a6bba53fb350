using System.Collections.Immutable;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The slots of an actor's props.</summary>
public enum EPropInstanceType
{
    MainWeapon,
    SecondWeapon,
    MainRide,
    Wing,
}

/// <summary>A model that follows a bone of another model. It is placed there every frame, never parented.</summary>
public class PropInstance
{
    /// <summary>The bone that each slot follows.</summary>
    public static readonly ImmutableArray<string> boneNames = ["Bone002", "Bone004", "Bip001_Spine1", "Bone_wing"];

    protected EPropInstanceType propInstanceType { get; set; }

    /// <summary>The bone that the prop follows; null until it is found.</summary>
    protected Transform? parentTrans { get; set; }

    /// <summary>The prop's own model; null until it has loaded.</summary>
    public SceneObject? propGO { get; protected set; }

    /// <summary>Null for a prop on a bare model, as in a preview.</summary>
    protected Actor? actor { get; set; }

    /// <summary>Returns the first object of that name, depth first, starting with <paramref name="aParent"/> itself.</summary>
    public static Transform? FindDeepChild(Transform? aParent, string aName) => aParent?.FindDeep(aName);

    public virtual void Init(EPropInstanceType insType, Actor actor) { }

    public virtual void Update() { }

    /// <summary>Gives back pooled objects and destroys companion actors.</summary>
    public virtual void Destroy() { }

    /// <summary>Finds the bone again after the actor's model has changed.</summary>
    public virtual void ResetParent() { }

    public virtual string? GetResName() => null;

    public bool isLoadEnd(EPropInstanceType type) =>
        parentTrans != null && (type is EPropInstanceType.MainRide or EPropInstanceType.Wing || propGO != null);

    private protected Transform? FindBone(SceneObject? model) =>
        FindDeepChild(model?.Transform, boneNames[(int)propInstanceType]);

    private protected void LogMissingBone(SceneObject model) =>
        CustomDebug.LogError($"[模型] 找不到挂点. bone:{boneNames[(int)propInstanceType]} model:{model.Name}");
}
