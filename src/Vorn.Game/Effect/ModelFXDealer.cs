using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Plays the effects that belong to a model rather than to a skill: the permanent ones of its entity description, and the
/// additional ones that a preview switches by name. They move only when the owner calls <see cref="OnDelayUpdate"/>.
/// </summary>
public sealed class ModelFXDealer
{
    /// <summary>Metres per second. A previewed model walks on the spot, so its footprints drift away instead.</summary>
    const float FootprintSpeed = 2.5f;

    /// <summary>The type of additional effect that binds to the spine.</summary>
    const int OnSpine = 1;

    readonly Transform rootTrans;
    readonly Vector3 effectSize;
    readonly BoundEffectList runningFXList, additionalRunningFXList;
    bool isRunning = true;
    int leftLeg;

    /// <param name="size">The scale of every effect.</param>
    public ModelFXDealer(Transform model, EntityVO? entityVO, float size)
    {
        rootTrans = model;
        effectSize = new Vector3(size);
        runningFXList = new BoundEffectList(CreateEffect, Follow);
        additionalRunningFXList = new BoundEffectList(CreateEffect, Follow);
        // The permanent effects are those of the first motion of the second state.
        if (entityVO?.groupsInStateArray is not
            [_, { groupInGroupsArray: [{ motionInGroupList: [{ artEffectVOList: { } effects }, ..] }, ..] }, ..])
        {
            return;
        }
        foreach (var effect in effects) runningFXList.Add(effect with { followRotate = true }, rootTrans, created: null);
    }

    public void OnDelayUpdate()
    {
        if (!isRunning) return;
        runningFXList.Update();
        additionalRunningFXList.Update();
    }

    /// <summary>Adds an endless effect.</summary>
    /// <param name="typeID">1 binds it to the spine, any other value to the root.</param>
    public void AddAdditionalFx(string name, int typeID) => AddAdditionalFx(new BindArtEffectVO
    {
        effectName = name,
        parentBoneName = typeID == OnSpine ? BindArtEffectVO.DefaultBone : null,
        lastTime = BindArtEffectVO.Endless,
    });

    public void AddAdditionalFx(BindArtEffectVO effect) => additionalRunningFXList.Add(effect, rootTrans, created: null);

    /// <summary>Ends all additional effects of that name.</summary>
    public void RemoveAddtionalFxList(string? name) // sic
    {
        while (RemoveOldest(name)) { }
    }

    /// <summary>Ends the oldest additional effect of that name.</summary>
    public void RemoveAdditionalFx(string? name) => RemoveOldest(name);

    public void OnDestroy()
    {
        runningFXList.Clear();
        additionalRunningFXList.Clear();
        isRunning = false;
    }

    static void Follow(RunningSkillEffect entry)
    {
        if (!entry.isFootPrint)
        {
            entry.PlaceAt(entry.parent, position: true, entry.isFollowRotate);
            return;
        }
        var drift = FormatChangeTool.AngleToDir(entry.offsetRot.Y) * FootprintSpeed * App.Current.Clock.Delta;
        entry.effectPrefab?.Transform.LocalPosition -= drift;
    }

    bool RemoveOldest(string? name) => additionalRunningFXList.RemoveFirst(entry => entry.bindEffectName == name);

    void CreateEffect(RunningSkillEffect entry)
    {
        if (entry.Create(EffectManager.OwnLevel, delay: 0) is not { } effect) return;
        effect.LocalScale = effectSize;
        effect.Rotation = Quaternion.Identity;
        entry.PlaceAt(entry.parent, position: true, entry.isFollowRotate);
        if (entry.isFootPrint) effect.Position = FootprintOnActor.GetOffsetPos(ref leftLeg, effect.Position, entry.offsetRot.Y);
    }
}
