using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>A skill's effect as fights use it: its row, with the texts read once. Shared, so nobody changes it.</summary>
public sealed class SkillEffectEContAfterOp(SkillEffectEContCS see)
{
    public SkillEffectEContCS skillEffectECont => see;

    /// <summary>Seconds from the strike to the first reaction, then from each to the next. Null when there is none.</summary>
    public float[]? hurtDT { get; } =
        !see.hurtDTSpecified ? null : see.hurtDT == "[]" ? [0] : CellText.Numbers(see.hurtDT);

    /// <summary>From the caster to the middle of the area.</summary>
    public Vector3 offset { get; } =
        CellText.Numbers(see.offset) is [var x, var y, var z, ..] ? new Vector3(x, y, z) : Vector3.Zero;

    /// <summary>The shape of the area: 1 circle, 2 fan, 3 rectangle.</summary>
    public uint catchType => see.catchType;
    public float minDis => see.minDis;
    public float maxDis => see.maxDis;

    /// <summary>Of a rectangle; of a fan its angle in degrees.</summary>
    public float width => see.width;

    /// <summary>2 strikes enemies.</summary>
    public uint targetCamp => see.targetCamp;

    /// <summary>Seconds.</summary>
    public float atkDelay => see.atkDelay;
    public uint atkTimes => see.atkTimes;

    /// <summary>Seconds between two strikes.</summary>
    public float releaseDT => see.releaseDT;

    /// <summary>In ten-thousandths; 0 always hits.</summary>
    public uint chance => see.chance;
    public uint parentID => see.parentID;

    /// <summary>How far a body is flung, in hundredths of what the actor's model says.</summary>
    public uint isfly => see.isfly;
    public bool isflySpecified => see.isflySpecified;
}
