using System.Numerics;
using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Leaves footprint effects on the ground at a fixed interval while an actor walks.</summary>
public sealed class FootprintOnActor(Actor actor)
{
    /// <summary>Metres from the actor's position to either foot.</summary>
    const float offset = 0.3f;

    /// <summary>Seconds, for a row without a duration.</summary>
    const float DefaultLastTime = 3;

    /// <summary>The footprint id in force, and its row; null if there is nothing to show.</summary>
    int lastState;
    FootMarkFxECont? row;

    /// <summary>Game time at which the current walk began.</summary>
    float startStateTime;

    /// <summary>The number of the walk's last interval that got a footprint.</summary>
    int curTime;

    int leftLeg;

    static float Now => App.Current.Clock.Time;

    /// <summary>Returns the position of the next footprint, and switches <paramref name="leftLeg"/> to the other side.</summary>
    /// <param name="angle">Degrees.</param>
    public static Vector3 GetOffsetPos(ref int leftLeg, Vector3 pos, float angle)
    {
        var side = leftLeg == 1 ? offset : -offset;
        leftLeg = leftLeg == 1 ? 0 : 1;
        return pos + (FormatChangeTool.AngleToDir(angle) * side);
    }

    public void Init() => ResetData();

    public void Destroy() => ResetData();

    public void ChangeFootPrintState()
    {
        var id = actor.ActData.footPrintID;
        if (id == lastState) return;
        lastState = id;
        row = id > 0 ? FxTable.GetFootmarkByID(id) : null;
        ResetMoveData();
    }

    public void Update()
    {
        if (row is not { interval: > 0, name.Length: > 0 }) return;
        if (!CanPlayFx())
        {
            ResetMoveData();
            return;
        }
        var interval = (int)MathF.Ceiling((Now - startStateTime) / row.interval);
        if (interval <= curTime) return;
        curTime = interval;
        PlayFx(row);
    }

    /// <summary>Returns the seconds that one footprint lasts.</summary>
    internal static float LastTimeOf(FootMarkFxECont footprint) => footprint.duration == 0 ? DefaultLastTime : footprint.duration;

    void ResetData()
    {
        lastState = 0;
        row = null;
    }

    void ResetMoveData()
    {
        curTime = 0;
        startStateTime = Now;
    }

    bool CanPlayFx() =>
        actor is { IsEntityCreated: true, IsHideModel: false, ActStateControl.currentState: ECharactorStateECont.MoveState };

    void PlayFx(FootMarkFxECont footprint)
    {
        var lastTime = LastTimeOf(footprint);
        var effect = EffectManager.Instance.CreateSkillEffect(footprint.name, EffectManager.OthersLevel, 0, lastTime)?.Transform;
        effect?.Rotation = actor.Rotation;
        effect?.Position = GetOffsetPos(ref leftLeg, actor.Pos, effect.Euler.Y);
    }
}
