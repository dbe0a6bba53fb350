using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>The client simulates only circles, fans and rectangles.</summary>
public enum ESkillRangeType { None, Circle, Fan, Square, Bullet, BulletPass }

/// <summary>A skill effect's table row with its text cells parsed once. Shared, so treat it as read-only.</summary>
public sealed class SkillEffectEContAfterOp(SkillEffectEContCS see)
{
    public SkillEffectEContCS skillEffectECont => see;

    /// <summary>Seconds from the hit to the first hit reaction, then between reactions. Null if there are none.</summary>
    public float[]? hurtDT { get; } =
        !see.hurtDTSpecified ? null : see.hurtDT == "[]" ? [0] : CellText.Numbers(see.hurtDT);

    /// <summary>Offset from the caster to the centre of the area.</summary>
    public Vector3 offset { get; } = CellText.BracketedVector(see.offset);

    /// <summary>An <see cref="ESkillRangeType"/>.</summary>
    public uint catchType => see.catchType;
    public float minDis => see.minDis;
    public float maxDis => see.maxDis;

    /// <summary>The width of a rectangle, or the angle of a fan in degrees.</summary>
    public float width => see.width;

    /// <summary>2 targets enemies.</summary>
    public uint targetCamp => see.targetCamp;

    /// <summary>Seconds.</summary>
    public float atkDelay => see.atkDelay;
    public uint atkTimes => see.atkTimes;

    /// <summary>Seconds between two hits.</summary>
    public float releaseDT => see.releaseDT;

    /// <summary>In ten-thousandths; 0 always hits.</summary>
    public uint chance => see.chance;
    public uint parentID => see.parentID;

    /// <summary>Knockback distance, as a percentage of the value in the actor's model info.</summary>
    public uint isfly => see.isfly;
    public bool isflySpecified => see.isflySpecified;

    internal ESkillRangeType Shape => (ESkillRangeType)catchType;
}
