using Vorn.Core;

namespace Vorn.UI;

/// <summary>The guild that a statue honours: its name, leader, motto, server and rank image.</summary>
public sealed class StoneOverHeadComp : HUDUIComp
{
    const string guild_name_txt = "guild_name_txt", player_name_txt = "player_name_txt", guild_desc_txt = "guild_desc_txt";
    const string honor_img = "honor_img", server_txt = "server_txt";

    readonly BusHandlers busHandlers;

    // The statue's slot when the panel was filled. A statue gets its slot just after its creation, which may show it.
    int shownSlot;

    public StoneOverHeadComp() : base("daily_worship_view")
    {
        busHandlers = new BusHandlers { Messages = [(ENotificationInfo.WorshipGuildInfoUpdate, SetData)] };
        busHandlers.Register();
    }

    public override void OnLateProcess()
    {
        if (actor?.ActData.campID != shownSlot) Refresh();
        Follow();
    }

    public void SetData(int id, object? obj) => Refresh();

    private protected override void Release()
    {
        busHandlers.Remove();
        base.Release();
    }

    private protected override void SetData(UICompInstance panel, Actor owner)
    {
        shownSlot = owner.ActData.campID;
        var guild = WorshipManager.Instance.GetInfo(shownSlot);
        panel.SetTextByID(guild_name_txt, TextTool.WithoutMarkup(guild?.guildName));
        panel.SetTextByID(player_name_txt, TextTool.WithoutMarkup(guild?.ownerInfo?.playerName));
        panel.SetTextByID(guild_desc_txt, TextTool.WithoutMarkup(guild?.signature));
        panel.SetTextByID(server_txt, TextTool.WithoutMarkup(guild?.serverName));
        var imageId = guild == null ? 0 : WorshipManager.Instance.GetImageId(shownSlot);
        if (imageId > 0) panel.SetImageSpriteByID(honor_img, imageId);
        else panel.SetIDActive(honor_img, false);
    }
}
