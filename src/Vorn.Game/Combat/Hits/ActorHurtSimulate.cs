using CusProtobuf;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Replays one predicted hit on one actor as a series of hurt commands. In a robot dungeon, where the client plays out the fight,
/// it also deals the hit's damage, all of it at the start.
/// </summary>
public sealed class ActorHurtSimulate
{
    /// <summary>Null after the last step, so that a pooled simulation keeps no actor alive.</summary>
    Actor? actor;

    CatchResultVO catchResultVO;

    /// <summary>Seconds before each step, counted from the step before it.</summary>
    float[] times = [];

    int index;

    /// <summary>The game time of the hit, and the seconds from then to the next step.</summary>
    float startTime, nextTimeStep;

    /// <param name="times">Null or empty counts as a single step that is due at once.</param>
    public ActorHurtSimulate(Actor actor, CatchResultVO catchResultVO, float[]? times) => Restart(actor, catchResultVO, times);

    static float Now => App.Current.Clock.Time;

    /// <summary>Makes at most one step. Returns true after the last.</summary>
    public bool Update()
    {
        if (Now - startTime < nextTimeStep) return false;
        actor?.EnqueueCommand(new HurtMotionCommand(Now, catchResultVO));
        if (++index < times.Length)
        {
            nextTimeStep += times[index];
            return false;
        }
        actor = null;
        return true;
    }

    /// <summary>Returns the damage that the caster and its follower deal; both are 0 outside robot dungeons.</summary>
    public (long Normal, long Follower) CalculateHurtNum(CatchResultVO hit)
    {
        if (!LevelManager.Instance.IsRobotDuel || hit.skillRange is not { } range) return (0, 0);
        if (RobotTable.GetRobPropertyByEffectID(range.skillEffectECont.id) is not { } row) return (0, 0);
        float power = ActorManager.Instance.GetActorByUID(hit.casterID) is { IsUnderPlayControl: true }
            ? RobPVPManager.Instance.MyCe
            : RobPVPManager.Instance.GetTargetCe(hit.casterID);
        return ((long)MathF.Round(row.atk * power), (long)MathF.Round(row.followerAtk * power));
    }

    /// <summary>Deals both amounts. Numbers show only for hits that the local player deals or receives.</summary>
    public void ShowFlyNumUnderRobot(long normal, long follower)
    {
        DealDamage(normal, byFollower: false);
        DealDamage(follower, byFollower: true);
    }

    public void ShowPlayerGetHurt(Actor player, long amount) => ShowNumber(player, player, EFlyNumType.DamageReceive, amount);

    public void ShowPlayerCastHurt(Actor player, long amount) => ShowNumber(actor, player, EFlyNumType.DamageCast, amount);

    public void ShowMountCastHurt(Actor player, long amount) => ShowNumber(actor, player, EFlyNumType.DamageFollowerCast, amount);

    public void MinusHp(long amount)
    {
        if (actor?.ActData is not { HP: > 0 } data || amount <= 0) return;
        data.HP -= Math.Min(data.HP, (ulong)amount);
        if (data.HP == 0) RobPVPManager.Instance.OnHPReachZero(actor);
    }

    /// <summary>Reuses a finished simulation for another hit.</summary>
    internal ActorHurtSimulate Restart(Actor target, CatchResultVO hit, float[]? hurtTimes)
    {
        actor = target;
        catchResultVO = hit;
        times = hurtTimes ?? [];
        index = 0;
        startTime = Now;
        nextTimeStep = times is [var first, ..] ? first : 0;
        var (normal, follower) = CalculateHurtNum(hit);
        ShowFlyNumUnderRobot(normal, follower);
        return this;
    }

    static void ShowNumber(Actor? target, Actor player, EFlyNumType kind, long amount)
    {
        if (target == null) return;
        var direction = target.Pos - player.Pos;
        FlynumManager.Instance.ShowFlyNum(new FlyNumRequest(target, kind, EHurtType.Normal, amount, direction));
    }

    void DealDamage(long amount, bool byFollower)
    {
        if (amount <= 0) return;
        if (ActorManager.Instance.Player is { } player && (player == actor || player.GUID == catchResultVO.casterID))
        {
            if (player == actor) ShowPlayerGetHurt(player, amount);
            else if (byFollower) ShowMountCastHurt(player, amount);
            else ShowPlayerCastHurt(player, amount);
        }
        MinusHp(amount);
    }
}
