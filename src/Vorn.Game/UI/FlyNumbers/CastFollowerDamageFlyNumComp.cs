using System.Numerics;

namespace Vorn.UI;

/// <summary>Damage by a companion's or a mount's skill. An icon before the amount marks it as additional damage.</summary>
public sealed class CastFollowerDamageFlyNumComp() : FlyNumComp(EFlyNumType.DamageFollowerCast, "follower_atknum")
{
    ImageView? icon;

    public string imgID => "preimg";

    public override void UILoaded(string compName, UICompInstance compInstance, int? asElemIndex)
    {
        icon = compInstance.GetImageViewByID(imgID);
        base.UILoaded(compName, compInstance, asElemIndex);
    }

    private protected override void Fill(TextView text, FlyNumStyles styles)
    {
        text.SetText(styles.Signed(damageType, num));
        // The icon is a child of the text, so that it moves and scales with it.
        icon?.SetPosition(Vector3.Zero, adaptResolution: false, directly: true);
    }

    private protected override void SetAlpha(float alpha)
    {
        base.SetAlpha(alpha);
        icon?.SetAlpha(alpha);
    }
}
