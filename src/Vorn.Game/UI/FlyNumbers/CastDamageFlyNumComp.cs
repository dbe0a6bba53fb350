/*
 * Chooses the text, font size and colours of a damage number from its hit type, each time the base
 * class presents it. StyleOf also decides whether the amount is shown at all.
 */
using System.Globalization;

namespace Vorn.UI;

/// <summary>Damage to an actor other than the local player.</summary>
public sealed class CastDamageFlyNumComp() : FlyNumComp(EFlyNumType.DamageCast, "atknum")
{
    private protected override void Fill(TextView text, FlyNumStyles styles)
    {
        var (hasAmount, fontSize, gradient) = StyleOf(damageType);
        var content = styles.Word(damageType);
        // A negative amount replaces the hit type's word and gradient but keeps its font size: -50
        // with knocking is drawn at 38 in the healed colours. Zero takes the next branch and is
        // appended to the word.
        if (hasAmount && num < 0)
        {
            content = styles.Signed(EHurtType.Normal, num);
            gradient = FlyNumGradient.Healed;
        }
        else if (hasAmount)
        {
            content = string.Create(CultureInfo.InvariantCulture, $"{content}{num}");
        }
        text.SetText(content);
        text.SetFontSize(fontSize);
        text.SetGradient(styles.Corners(gradient));
    }

    static (bool HasAmount, int FontSize, FlyNumGradient Gradient) StyleOf(EHurtType type) => type switch
    {
        EHurtType.Normal => (true, 32, FlyNumGradient.Dealt),
        EHurtType.knocking => (true, 38, FlyNumGradient.Critical),
        EHurtType.dodge or EHurtType.Immunity => (false, 30, FlyNumGradient.Dodge),
        EHurtType.Absorb => (false, 30, FlyNumGradient.Absorb),
        EHurtType.Combo => (false, 30, FlyNumGradient.Combo),
        EHurtType.Force => (true, 30, FlyNumGradient.Force),
        _ => (false, 32, FlyNumGradient.Dealt),
    };
}
