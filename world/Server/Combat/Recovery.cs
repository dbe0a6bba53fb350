using System.Numerics;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>What follows a fight: life returns, monsters' corpses vanish, and characters are revived.</summary>
sealed class Recovery
{
    const int AtBornPoint = 1, OnTheSpot = 2;

    /// <summary>In seconds.</summary>
    const double CorpseTime = 2, PeaceTime = 5, BotRevivalTime = 15;

    /// <summary>The fraction of its full life that a creature regains per second of peace.</summary>
    const float Regeneration = 0.05f;

    readonly BuffEffects buffs;

    public Recovery(Routes routes, Travel travel, BuffEffects buffs)
    {
        this.buffs = buffs;
        routes.On<ReliveReq>(Revive);
        // A client that has loaded a map anew no longer offers a revival.
        travel.Started += character =>
        {
            if (character.IsDead) ReviveOnTheSpot(character);
        };
    }

    public void Tick(Creature creature)
    {
        var peace = creature.Map.Now - creature.LastFightTime;
        if (!creature.IsDead) Regenerate(creature, peace);
        else if (creature is Monster && peace >= CorpseTime) creature.Map.Remove(creature);
        else if (creature is Bot bot && peace >= BotRevivalTime) Revive(bot, bot.Home, bot.MaxHealth);
    }

    /// <summary>Heals in one step per second, which costs fewer messages than a step per tick.</summary>
    static void Regenerate(Creature creature, double peace)
    {
        if (peace < PeaceTime) return;
        creature.Threats.Clear();
        // A monster only recovers once it has given up and gone home.
        if (creature is Character && creature.Map.IsFullSecond)
            creature.Health += (long)MathF.Ceiling(creature.MaxHealth * Regeneration);
    }

    void Revive(Player player, ReliveReq message)
    {
        if (player.Visit is not { IsRunning: true, Character: { IsDead: true } character } ||
            message.reliveType is not (AtBornPoint or OnTheSpot))
        {
            player.Send(new ReliveRsp { reliveType = message.reliveType, errCode = ErrorCodes.Refused });
            return;
        }
        if (message.reliveType == OnTheSpot) ReviveOnTheSpot(character);
        else Revive(character, character.Map.Data.Nodes.BornPoints[0].Position, character.MaxHealth);
        player.Send(new ReliveRsp { reliveType = message.reliveType });
    }

    void ReviveOnTheSpot(Character character) => Revive(character, character.Position, character.MaxHealth / 2);

    void Revive(Character character, Vector3 position, long health)
    {
        character.Health = health;
        character.Displace(character.Map.Ground.Nearest(position) ?? character.Position);
        character.Threats.Clear();
        buffs.Shield(character);
        character.AnnounceMotion(new SyncActorReliveRsp
        {
            uid = character.Uid,
            pos = character.Position.ToMessage(),
            dir = character.Facing.ToMessage(),
        });
        // Once more after the revival: a client that plays the death late sets the life to 0 then.
        character.Announce(new SyncActorPropRsp { updateList = { CreatureStatus.Of(character).ToUpdate(character) } });
    }
}
