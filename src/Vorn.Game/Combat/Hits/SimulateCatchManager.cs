using System.Numerics;
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Predicts which actors a skill hits, so that they flinch in time with the caster's animation. The prediction is only shown:
/// damage comes from the server, except in robot dungeons. Checks survive a map change and run out by themselves.
/// </summary>
public sealed class SimulateCatchManager
{
    /// <summary>The target camp of a skill effect that attacks.</summary>
    const uint EnemyCamp = 2;

    readonly List<CatchVO> cachedCatchVOList = new(32);
    readonly List<ActorHurtSimulate> actorSimulateList = new(32);
    readonly Stack<ActorHurtSimulate> spareSimulations = [];
    readonly List<Actor> resultActors = new(32), targets = new(64);

    public static SimulateCatchManager Instance => Shared.Of<SimulateCatchManager>();

    static ActorManager Actors => ActorManager.Instance;

    static NotificationManager Bus => NotificationManager.Instance;

    public static Vector3 ChangeStringToVector(string text) => CellText.BracketedVector(text);

    public void Init()
    {
        cachedCatchVOList.Clear();
        actorSimulateList.Clear();
    }

    public void Destroy() { }

    public void CastCatch(CatchVO check) => cachedCatchVOList.Add(check);

    /// <summary>Each check releases at most once a frame, so releases that are due together come on consecutive frames.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        var now = App.Current.Clock.Time;
        for (var i = cachedCatchVOList.Count - 1; i >= 0; i--)
        {
            var check = cachedCatchVOList[i];
            if (check.skillRange is not { } row || !IsSkillForAttack(row) || check.releaseTimes >= row.atkTimes)
            {
                cachedCatchVOList.RemoveAt(i);
            }
            else if (now - check.castTime >= row.atkDelay + (row.releaseDT * check.releaseTimes))
            {
                cachedCatchVOList[i] = check with { releaseTimes = check.releaseTimes + 1 };
                CalculateCatch(check);
            }
        }
        for (var i = actorSimulateList.Count - 1; i >= 0; i--)
        {
            if (!actorSimulateList[i].Update()) continue;
            spareSimulations.Push(actorSimulateList[i]);
            actorSimulateList.RemoveAt(i);
        }
    }

    public bool IsSkillForAttack(SkillEffectEContAfterOp skillRange) => skillRange.targetCamp == EnemyCamp;

    /// <summary>Makes one release: starts a hurt simulation for each actor in the area.</summary>
    public void CalculateCatch(CatchVO check)
    {
        if (GetTargetsByType(check, out var center) is not { } beHitActors) return;
        var hit = GetResult(check, center);
        foreach (var actor in beHitActors)
        {
            var hurtTimes = hit.skillRange?.hurtDT;
            actorSimulateList.Add(spareSimulations.TryPop(out var spare)
                ? spare.Restart(actor, hit, hurtTimes)
                : new ActorHurtSimulate(actor, hit, hurtTimes));
            if (Actors.Player is not { } player || player.GUID != check.casterID) continue;
            CheckIsBossHurt(actor);
            CheckIsOfflinePlayer(player, actor);
            CheckIsLvDiffTooMuch(player, actor);
        }
    }

    /// <param name="forceCenterPos">The world x and z from which the hit pushes; zero if the result is null.</param>
    /// <returns>The living enemies in the area, valid until the next call. Null without a caster, enemies or a shape.</returns>
    public List<Actor>? GetTargetsByType(CatchVO check, out Vector2 forceCenterPos)
    {
        forceCenterPos = Vector2.Zero;
        if (check.skillRange is not { } row || Actors.GetActorByUID(check.casterID) is not { } caster) return null;
        var area = new HitArea(row, caster.Pos, caster.ToFaceDir);
        if (!area.HasShape || GetAllEnemy(caster) is not { Count: > 0 } enemies) return null;
        forceCenterPos = area.Center.OnGround();
        resultActors.Clear();
        foreach (var enemy in enemies)
        {
            if (enemy.IsDead || resultActors.Contains(enemy)) continue;
            if (area.Touches(enemy.Pos, enemy.ActData.Radius)) resultActors.Add(enemy);
        }
        return resultActors;
    }

    /// <returns>A borrowed list, which may name an actor twice. Null unless the caster is a player or a monster.</returns>
    public List<Actor>? GetAllEnemy(Actor? caster)
    {
        if (caster?.ActData?.ActorType == EActorType.Monster) return Actors.GetActorsByType(EActorType.OnLinePlayer);
        if (caster?.ActData?.ActorType != EActorType.OnLinePlayer) return null;
        var preferred = LevelManager.Instance.IsRobotDuel
            ? GetTargetInRobDup(caster)
            : BattleTargetManager.Instance.FindHighestPriorityActors(out _, 0, caster.IsUnderPlayControl ? null : caster);
        targets.Clear();
        if (preferred != null) targets.AddRange(preferred);
        targets.Remove(caster);
        targets.AddRange(Actors.GetActorsByType(EActorType.Monster));
        return targets;
    }

    /// <summary>Returns the players of other camps that still have hit points.</summary>
    public List<Actor> GetTargetInRobDup(Actor caster) => Actors.GetActorsByType(EActorType.OnLinePlayer)
        .FindAll(actor => actor.ActData.campID != caster.ActData.campID && actor.ActData.HP != 0);

    public CatchResultVO GetResult(CatchVO check, Vector2 forceCenterPos) =>
        new() { casterID = check.casterID, forceCenterPos = forceCenterPos, skillRange = check.skillRange, artFX = check.artFX };

    // The notices about the local player's hits, posted once per struck actor and release.

    public void CheckIsBossHurt(Actor actor)
    {
        if (actor.IsBoss()) Bus.PostMessage(ENotificationInfo.BossHurt, actor.ActData.MonsterID);
    }

    public void CheckIsOfflinePlayer(Actor player, Actor actor)
    {
        if (IsInvasionOpponent(player, actor) && actor.ActData.hangup == 1) Bus.PostCommand(NoticeCommand.OFF_LINE_PLAYER_HIT);
    }

    public void CheckIsLvDiffTooMuch(Actor player, Actor actor)
    {
        if (!IsInvasionOpponent(player, actor) || LevelManager.Instance.DupConfig is not { } dungeon) return;
        var gap = Math.Abs(player.ActData.Level - actor.ActData.Level);
        if (gap >= dungeon.lvlDifference) Bus.PostCommand(NoticeCommand.LV_DIFF_TOO_MUCH);
    }

    static bool IsInvasionOpponent(Actor player, Actor actor) => actor.IsOnlinePlayer()
        && !BattleTargetManager.Instance.IsSameInvadeside(player.ActData.invadeID, actor.ActData.invadeID);
}
