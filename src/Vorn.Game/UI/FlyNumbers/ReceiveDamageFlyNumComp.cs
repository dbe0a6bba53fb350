using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Damage to the local player. The number waits for its turn, then sinks from the player's head.</summary>
public sealed class ReceiveDamageFlyNumComp() : FlyNumComp(EFlyNumType.DamageReceive, "hurtnum")
{
    /// <summary>Seconds. The number advances in every second frame only, so it is visible for twice as long.</summary>
    const float RunTime = 0.5f;

    const float SecondsPerScreenHeight = 7.5f;

    Vector3 dir;

    public bool IsRun() => isRunning;

    /// <summary>Stores the hit. It is shown by the first <see cref="OnLateProcess"/>.</summary>
    public void SetShowData(Actor actor, long num, EHurtType damageType, Vector3 dir)
    {
        this.actor = actor;
        this.num = num;
        this.damageType = damageType;
        this.dir = dir;
    }

    public override bool OnLateProcess()
    {
        if (!isRunning)
        {
            if (!actor.IsAlive()) return false;
            Show(actor, num, damageType, dir);
        }
        if (textView == null) return IsWaitingForPanel;
        lastUpdateTime = Clock.Frame;
        ApplyPose();
        passTime += Clock.Delta;
        return isRunning = passTime <= RunTime;
    }

    private protected override void ApplyPose() =>
        Place(startUIPos - new Vector2(0, passTime * App.Current.Screen.Height / SecondsPerScreenHeight), scale: 1);

    private protected override void Fill(TextView text, FlyNumStyles styles)
    {
        text.SetText(styles.Signed(damageType, num));
        FlyNumGradient? gradient = damageType switch
        {
            EHurtType.Normal or EHurtType.knocking when num < 0 => FlyNumGradient.Healed,
            EHurtType.knocking => FlyNumGradient.Critical,
            EHurtType.dodge or EHurtType.Immunity => FlyNumGradient.Dodge,
            EHurtType.Absorb or EHurtType.Combo or EHurtType.Force => null,
            _ => FlyNumGradient.Received,
        };
        if (gradient != null) text.SetGradient(styles.Corners(gradient.Value));
    }
}
