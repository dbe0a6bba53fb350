using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// Adds the blows of a character's follower, child and dragon. Only clients know where companions stand, so the server strikes
/// from the owner's position and in the owner's name, in the rhythm in which clients play the attacks.
/// </summary>
sealed class Companions
{
    static readonly LookProperty[] helpers = [LookProperty.Follower, LookProperty.Baby];

    readonly IReadOnlyDictionary<int, Skill> attacks;

    /// <param name="attacks">By the companion's entity.</param>
    public Companions(Travel travel, Looks looks, Casting casting, IReadOnlyDictionary<int, Skill> attacks)
    {
        this.attacks = attacks;
        casting.Started += SummonDragon;
        // A client needs the child's id before it creates its player, but heeds the display switch only on a loaded map.
        travel.Sending += SendChild;
        travel.Started += SendChild;
        looks.Changed += static (character, _) => SendChild(character);
    }

    /// <summary>A follower or child attacks again and again for as long as its owner casts.</summary>
    public void Tick(MapInstance map)
    {
        foreach (var owner in map.Creatures.OfType<Character>())
        {
            if (owner.Skills.Latest is not { } cast || map.Now >= cast.EndTime) continue;
            foreach (var helper in helpers)
            {
                if (AttackOf(owner, helper) is { } attack && map.Now + Simulation.HalfTick >= owner.Skills.ReadyTime(attack))
                    Join(owner, cast, attack);
            }
        }
    }

    static void SendChild(PlayerCharacter character)
    {
        if (character.Look[LookProperty.Baby] is not 0 and var child)
            character.Player.Send(new DemonSoulKidsInfoRsp { showId = child, display = 1 });
    }

    static void Join(Character owner, Cast cast, Skill attack)
    {
        owner.Skills.StartCooldown(attack, owner.Map.Now);
        owner.Skills.QueueStrikes(cast with { Skill = attack, MotionIndex = 0, Origin = owner.Position, Start = owner.Map.Now });
    }

    Skill? AttackOf(Character owner, LookProperty companion) => attacks.GetValueOrDefault(owner.Look[companion]);

    void SummonDragon(Creature caster, Skill skill)
    {
        if (skill.Rule.Summons == 0 || caster is not Character { Skills.Latest: { } cast } owner) return;
        if (AttackOf(owner, LookProperty.Dragon) is not { } attack || ++owner.Skills.DragonCharge < skill.Rule.Summons) return;
        owner.Skills.DragonCharge = 0;
        owner.Announce(new SyncCastTriggerSkillRsp { uid = owner.Uid, skillId = attack.Id, targetId = (int)cast.Target });
        Join(owner, cast, attack);
    }
}
