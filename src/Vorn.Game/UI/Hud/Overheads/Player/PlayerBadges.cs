using System.Globalization;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using LineType = Vorn.UI.ActorOverHeadComp.LineType;

namespace Vorn.UI;

/// <summary>Fills the badges of a player's overhead. Each method returns whether its badge applies and should be shown.</summary>
sealed class PlayerBadges(UICompInstance panel)
{
    // Rows of the honour table.
    const int AssistHonorId = 10001, DropOwnerHonorId = 10011, TotemHonorId = 10013;

    /// <summary>The only dungeon group that shows the buff counter, and the constant that names the counted buff.</summary>
    const int BuffCounterDupGroup = 9700, CountedBuffConstant = 87001;

    const int EffectDepth = 10;

    /// <summary>The size of an honour that has an effect, in reference pixels.</summary>
    static readonly Vector2 EffectHonorSize = new(250, 112);

    readonly UIComponent? honorImage = panel.GetElement(OverheadLines.IdOf(LineType.honor));
    readonly TextView? honorText = panel.GetTextViewByID(OverheadLines.IdOf(LineType.honor_txt));

    SceneObject? effectHonor;
    uint effectHonorId;

    /// <summary>Shows the assist badge while the player assists another, otherwise the player's chosen honour.</summary>
    public bool SetHonor(Actor actor)
    {
        var data = actor.ActData;
        var isAssisting = data.AssistPlayerId is not (0 or -1);
        var honorId = isAssisting ? AssistHonorId : CanShowTitles(data) ? data.honorID : 0;
        var hasRow = Fill(LineType.honor, LineType.honor_txt, honorId);
        var effectId = hasRow && !isAssisting ? HonorTable.GetHonorUIntByID(honorId, "fixUi") : 0;
        // An honour with an effect is a frame around a text from the server, and is not shown without one.
        var hasEffect = effectId != 0 && !string.IsNullOrEmpty(data.honorText);
        if (hasEffect)
        {
            AddEffectHonor(effectId, data.PlayerID);
            honorImage?.SetSize(EffectHonorSize * UIRoot.ScaleFactorBaseOn720);
            honorText?.SetText(TextTool.WithoutMarkup(data.honorText));
        }
        else
        {
            StopEffectHonor();
            honorImage?.ResetSize();
        }
        if (hasRow && HonorAlignment(honorId) is { } alignment) honorText?.SetAlignment(alignment);
        return hasRow && (effectId == 0 || hasEffect);
    }

    /// <summary>The badge of a totem's occupant, or else of the player who gets a boss's drops.</summary>
    public bool ShowDropBelong(ActorData data) => Fill(LineType.drop_2, LineType.drop_3, data switch
    {
        { totemOccpuant: 1 } => TotemHonorId,
        { totemOccpuant: < 1, dropOwner: 1 } => DropOwnerHonorId,
        _ => 0,
    });

    public bool SetVipTitle(Actor actor)
    {
        var honorId = VipTitle.GetHonorId(actor);
        return CanShowTitles(actor.ActData) && Fill(LineType.svip_img, LineType.svip_txt, honorId);
    }

    public bool SetEnergyImg(ActorData data)
    {
        if (IntrutionTable.GetIcon(data.intrusionState) is not { Length: > 0 } path) return false;
        panel.SetImageSpriteByID(OverheadLines.IdOf(LineType.energy), path);
        return true;
    }

    /// <summary>The number of shields, or else the stack count of the counted buff.</summary>
    public bool ShowBuff(Actor actor)
    {
        if (LevelManager.Instance.DupGroup != BuffCounterDupGroup || actor.buffOnActor is not { } buffs) return false;
        var count = (int)actor.ActData.shieldTimes;
        if (count <= 0)
        {
            var buffId = ConstText.Int(CountedBuffConstant);
            count = buffs.GetAllBuffOnActor()?.Find(buff => buff.buffId == buffId)?.stackNum ?? 0;
        }
        panel.SetTextByID(OverheadLines.IdOf(LineType.buff_txt), count.ToString(CultureInfo.InvariantCulture));
        return count > 0;
    }

    public void StopEffectHonor()
    {
        EffectManager.Instance.StopEffect(effectHonor);
        effectHonor = null;
        effectHonorId = 0;
    }

    static bool CanShowTitles(ActorData data) => GameSetting.GetShowTitle() == 1 || data.IsPlayer;

    /// <summary>Returns the text's alignment, which the digits of the id encode; null keeps the current one.</summary>
    static TextAnchor? HonorAlignment(int honorId)
    {
        TextAnchor? standard = honorId.ToString(CultureInfo.InvariantCulture) switch
        {
            _ when HonorTable.GetHonorUIntByID(honorId, "oldHonor") == 1 => TextAnchor.LowerCenter,
            ['5', _, _, '1' or '4' or '7', ..] => TextAnchor.LowerCenter,
            ['5', _, _, _, ..] => null,
            _ => TextAnchor.UpperCenter,
        };
        var main = HonorTable.GetHonorUIntByID(honorId, "mainAlignment");
        return standard != null && main != 0 ? (TextAnchor)main : standard;
    }

    /// <summary>Writes a row of the honour table into an image and a text. Returns false if there is no such row.</summary>
    bool Fill(LineType image, LineType text, int honorId)
    {
        if (honorId == 0 || !HonorTable.IsContainHonorData(honorId)) return false;
        panel.SetImageSpriteByID(OverheadLines.IdOf(image), (int)Cell("icon"));
        if (panel.GetTextViewByID(OverheadLines.IdOf(text)) is { } view)
        {
            StyledText.Set(view, Cell("textContent"), Cell("textSize"), Cell("textConfig"));
        }
        return true;

        uint Cell(string field) => HonorTable.GetHonorUIntByID(honorId, field);
    }

    /// <summary>Lets the same effect run on: every buff change refreshes the overhead, and a restart would flicker.</summary>
    void AddEffectHonor(uint effectId, long playerId)
    {
        if (honorImage == null || (effectId == effectHonorId && effectHonor.Exists())) return;
        StopEffectHonor();
        effectHonorId = effectId;
        effectHonor = EffectManager.Instance.CreateUIEffect(
            (int)effectId, $"{playerId}_honor_effect", Vector2.Zero, EffectDepth, delayTime: 0, runTime: -1);
        if (effectHonor == null) return;
        effectHonor.Transform.SetParent(honorImage.Transform);
        effectHonor.Transform.LocalPosition = Vector3.Zero;
    }
}
