using System.Numerics;
using CusProtobuf;

namespace Vorn.Server;

/// <summary>Starts skills, for players and for the server's own creatures, and lands their strikes on time.</summary>
sealed class Casting(Damage damage, BuffEffects buffs)
{
    /// <summary>In metres. A player aims at where the client shows the target, which is a little out of date.</summary>
    const float AimTolerance = 0.5f;

    /// <summary>In seconds; strike times are single-precision.</summary>
    const double RoundingError = 0.001;

    /// <summary>Raised for each motion that is cast, and for each skill without a motion.</summary>
    public event Action<Creature, Skill>? Started;

    /// <summary>Returns whether the rules allow the cast now.</summary>
    /// <param name="tolerance">The cast may come this many seconds early.</param>
    public static bool CanStart(Creature caster, Skill skill, int motion, double tolerance = 0)
    {
        var (state, time) = (caster.Skills, caster.Map.Now + tolerance);
        if (!caster.CanAct || (skill.Motions.Length > 0 && time < state.FreeTime)) return false;
        if (motion == 0) return time >= state.ReadyTime(skill);
        return motion < skill.Motions.Length && state.Latest is { } last && last.Skill == skill && last.MotionIndex == motion - 1;
    }

    /// <param name="direction">Of any length; zero keeps the caster's facing.</param>
    /// <param name="seed">Relayed unread: clients seed their random numbers with it.</param>
    public void Start(Creature caster, Skill skill, int motion, Vector3 origin, Vector3 direction, uint target, ulong seed = 0)
    {
        var now = caster.Map.Now;
        if (motion == 0) caster.Skills.StartCooldown(skill, now);
        if (skill.Motions.Length > 0)
        {
            var cast = new Cast(skill, motion, origin, direction.DirectionOr(caster.Facing), now, target);
            caster.Perform(cast);
            Relay(caster, cast, seed);
        }
        if (skill.Rule.Buff != 0) buffs.Apply(caster, skill.Rule.Buff, caster);
        if (skill.Rule.Flash != 0) caster.Announce(new SyncCastBuffRsp { uid = caster.Uid, buffId = skill.Rule.Flash });
        Started?.Invoke(caster, skill);
    }

    /// <summary>
    /// Lands each strike on the tick that is nearest to its time. A player's is never early, or its number would appear before
    /// the blow.
    /// </summary>
    public void Tick(Creature caster)
    {
        var time = caster.Map.Now + (caster is PlayerCharacter ? RoundingError : Simulation.HalfTick);
        while (caster.Skills.TakeDue(time) is var (cast, strike)) Land(caster, cast, strike);
    }

    static void Relay(Creature caster, Cast cast, ulong seed)
    {
        var message = new SyncCastSkillRsp
        {
            uid = caster.Uid,
            pos = cast.Origin.ToMessage(),
            // Clients take the direction's length as the length of a dash.
            dir = (cast.Skill.DashSpeed > 0 ? cast.Facing * cast.Skill.Row.dashdist : cast.Facing).ToMessage(),
            skillId = cast.Skill.Id,
            motionId = cast.MotionIndex,
            targetId = cast.Target,
            timestamp = seed,
        };
        foreach (var outbox in caster.Map.Watchers(caster))
        {
            // A warning that waited behind other motions would leave less time to dodge.
            if (cast.Motion.Warns) outbox.PostInsteadOfMotion(caster, message);
            else outbox.PostCast(caster, message, cast.EndTime);
        }
    }

    void Land(Creature caster, Cast cast, Strike strike)
    {
        var origin = cast.PositionAt(strike.Time, caster.Map.Ground);
        var blow = new Blow(caster.Attack * strike.Rule.Damage, cast.Skill.Id, strike.EffectId, IsAssist: cast.Skill.IsAssist);
        // A bot only hits its target; its area skills would leave the players nothing to hunt.
        var isTargeted = caster is Bot || cast.Skill.IsAssist;
        foreach (var target in caster.Map.Creatures.Where(IsHit).ToList())
        {
            if (!damage.Deal(caster, target, blow) || target.IsDead) continue;
            if (strike.Rule.Buff != 0) buffs.Apply(target, strike.Rule.Buff, caster);
            if (strike.Rule.Knock > 0 && target is Character character)
                character.Knock((target.Position - origin).DirectionOr(cast.Facing), strike.Rule.Knock);
        }

        bool IsHit(Creature target) => (!isTargeted || target.Uid == cast.Target) &&
            strike.Area.Contains(origin, cast.Facing, target.Position, Padding(target)) && Hostility.CanHarm(caster, target);

        // After a warning only the target's feet count: a target outside the marked ground is never hit.
        float Padding(Creature target) => cast.Motion.Warns ? 0 : target.Kind.Radius + (caster is Character ? AimTolerance : 0);
    }
}
