using CusProtobuf;

namespace Vorn.Server;

/// <summary>Dresses players in the items that are marked as worn in their bags, and sends each player that list.</summary>
sealed class Looks
{
    const uint WornStatus = 1;

    readonly Bags bags;
    readonly LookBook book;

    public Looks(Lobby lobby, Travel travel, LookBook book)
    {
        bags = lobby.Bags;
        this.book = book;
        lobby.Roles.Listing += Describe;
        lobby.Chat.OnCommand("looks", bags.GiveAllLooks);
        bags.WornChanged += Change;
        travel.Sending += character =>
        {
            Dress(character);
            SendWorn(character.Player);
        };
    }

    /// <summary>Raised with the previous look when a player's look has changed, before the clients are notified.</summary>
    public event Action<PlayerCharacter, Look>? Changed;

    Look LookOf(Role role) => book.Dress(Outfit.Of(role.Career), role.Career, bags.WornBy(role));

    /// <summary>A morph holds only outdoors: dungeons morph the player themselves, and duels need the career's skills.</summary>
    void Dress(PlayerCharacter character)
    {
        var look = LookOf(character.Role);
        character.Look = character.Map.Data.IsOutdoor ? look : look.With(LookProperty.Morph, 0);
    }

    void Describe(Role role, AuthRoleInfo entry)
    {
        var look = LookOf(role);
        entry.avatar = look.ToAvatar();
        entry.flowLightId = look[LookProperty.Shimmer];
    }

    void Change(Player player)
    {
        SendWorn(player);
        if (player.Visit?.Character is not { } character) return;
        var before = character.Look;
        Dress(character);
        Changed?.Invoke(character, before);
        character.AnnounceLook();
    }

    void SendWorn(Player player)
    {
        var list = new FashionPackRsp();
        list.fashionPack.AddRange(
            bags.WornBy(player.Role).Select(static id => new FashionPack { fashionId = (uint)id, status = WornStatus }));
        player.Send(list);
    }
}
