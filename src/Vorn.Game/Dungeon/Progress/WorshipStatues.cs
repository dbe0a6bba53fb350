using CusProtobuf;

namespace Vorn.Core;

/// <summary>Creates a statue of each ranked guild's leader.</summary>
static class WorshipStatues
{
    /// <param name="guilds">A guild's index is its statue's slot, which the statue carries as its camp id.</param>
    public static void Replace(List<PWorshipGuild> guilds)
    {
        var (actors, worship) = (ActorManager.Instance, WorshipManager.Instance);
        actors.DestroyAllActorsOfType(EActorType.Stone);
        worship.guildList = guilds;
        for (var slot = 0; slot < guilds.Count; slot++)
        {
            if (guilds[slot].ownerInfo is not { } owner) continue;
            // Never pooled: recycling would also reset the avatar, which still belongs to the guild list.
            var props = new PPlayerProp { avatar = owner.avatar, roleType = owner.roleType, level = owner.level };
            var look = new PActorPropSet { playerProp = props };
            var statue = actors.CreateStone(
                ActorUIDCreator.GetStoneID(), look, worship.GetPosByStoneId(slot), worship.GetAngleByStoneId(slot));
            statue.ActData.campID = slot;
            statue.ActData.NickName = owner.playerName;
        }
    }
}
