/*
 * Draws a health bar over a monster's head, with the name on screen only while that monster is the
 * player's target. FindElements caches the bar, name and fill once the panel has loaded, and
 * SetData fills them for each new actor. OnLateProcess then keeps health, target state and
 * position current, until Release drops the cached elements.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>A monster's health bar, and its name while it is the player's target.</summary>
public sealed class MonsterOverHeadComp() : HUDUIComp("monstertargethud")
{
    const string BarId = "monsterpro", NameId = "monstargettext";

    static readonly Color color0 = new(0.7568f, 0.0039f, 0.0039f), color1 = new(0.4941f, 0, 0);
    static readonly Color color2 = new(0.8823f, 0.0784f, 0.0784f), color3 = Color.Black;

    ProgressBarElem? imageView;

    // The bar's fill, until its material has loaded and been coloured.
    Image? uncoloredFill;

    public override void OnLateProcess()
    {
        if (actor == null) return;
        InitBlood();
        UpdateBarAndName(actor);
        Follow();
    }

    public override void Hide()
    {
        Park();
        base.Hide();
    }

    public override void OnRecycle()
    {
        // Must precede the base call, which clears hudComp and would leave Park no node to move.
        Park();
        base.OnRecycle();
    }

    internal override void Follow()
    {
        if (imageView != null) base.Follow();
    }

    private protected override void FindElements(UICompInstance panel)
    {
        imageView = panel.GetProgressBarElemByID(BarId);
        textView = panel.GetTextViewByID(NameId);
        uncoloredFill = imageView?.Transform.Children is [var fill, ..] ? fill.Object.Get<Image>() : null;
        InitBlood();
    }

    private protected override void SetData(UICompInstance panel, Actor owner)
    {
        panel.SetIDActive(BarId, owner.ActData.ActorType != EActorType.Collection);
        // A nameless monster gets an empty text here, not the "--" that nickname would hold.
        textView?.SetText(owner.ActData.NickName ?? "");
        UpdateBarAndName(owner);
    }

    private protected override void Release()
    {
        base.Release();
        imageView = null;
        uncoloredFill = null;
    }

    /// <summary>
    /// Retried each frame until the fill has a material; clearing uncoloredFill then makes later
    /// calls return at once.
    /// </summary>
    void InitBlood()
    {
        if (uncoloredFill?.Material is not { } material) return;
        uncoloredFill = null;
        (string, Color)[] colors = [("_Color0", color0), ("_Color1", color1), ("_Color2", color2), ("_Color3", color3)];
        foreach (var (name, color) in colors)
        {
            if (material.Has(name)) material.SetColor(name, color);
        }
        // The progress bar sets the fill's width, so the shader always draws a full bar.
        if (material.Has("_Float3")) material.SetFloat("_Float3", 1);
        if (material.Has("_Float1")) material.SetFloat("_Float1", 1);
    }

    /// <summary>
    /// With 50 of 200 HP the bar gets 0.25, with 250 of 200 it gets 1, and a MaxHP of 0 gives 0
    /// without dividing. The name is moved off screen, not deactivated.
    /// </summary>
    void UpdateBarAndName(Actor monster)
    {
        var data = monster.ActData;
        // Clamped, because a progress bar wraps around above 1.
        imageView?.SetPercent(data.MaxHP == 0 ? 0 : Math.Min((float)data.HP / data.MaxHP, 1));
        var isTarget = BattleTargetManager.Instance.GetTarget() == monster;
        textView?.SetPosition(isTarget ? Vector3.Zero : outPos, adaptResolution: false, directly: true);
    }
}
