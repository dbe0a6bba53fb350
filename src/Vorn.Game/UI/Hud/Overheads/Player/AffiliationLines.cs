using Vorn.Core;

namespace Vorn.UI;

/// <summary>Builds the guild and server lines of a player's overhead. Null means that the line is hidden.</summary>
static class AffiliationLines
{
    /// <summary>The text of guild job 0; the other jobs follow.</summary>
    const int FirstJobTextId = 930002;

    const int GuildWordTextId = 7032, DefenderTextId = 203704, InvaderTextId = 203705;

    /// <summary>The value of <see cref="ActorData.invadeID"/> for an invader.</summary>
    const int Invader = 2;

    public static string? Guild(string? guildName, int guildJob)
    {
        if (string.IsNullOrEmpty(guildName)) return null;
        var guildNamePre = ConstTable.IsShowGuildSystemName ? TextTable.GetTextByID(GuildWordTextId) : "";
        return $"[{TextTool.WithoutMarkup(guildName)}{guildNamePre}]{TextTable.GetTextByID(FirstJobTextId + guildJob)}";
    }

    /// <summary>Shown only where players of several servers meet.</summary>
    public static string? Server(ActorData data)
    {
        var cross = CrossManager.Instance;
        var isInvading = cross.IsInvadeState();
        if (cross.serverType <= 0 && !isInvading && cross.IsLocalServer(data.serverId)) return null;
        var name = TextTool.WithoutMarkup(data.serverName);
        if (ServerTag(data, cross, isInvading) is not { Length: > 0 } tag) return name;
        // The local player's allies are the invaders during an invasion, otherwise the defenders.
        var isAlly = isInvading == (data.invadeID == Invader);
        var color = data.IsPlayer ? ColorString.blue : isAlly ? ColorString.green : ColorString.red;
        return $"<color='#{color}'>[{tag}]{name}</color>";
    }

    static string? ServerTag(ActorData data, CrossManager cross, bool isInvading)
    {
        if (cross.serverType != 0) return null;
        if (cross.serverId != data.serverId) return TextTable.GetTextByID(InvaderTextId);
        return isInvading ? TextTable.GetTextByID(DefenderTextId) : null;
    }
}
