/*
 * Finds the actor that a message entry names by its uid and hands the damage, buff or effect to
 * it. An entry for an unknown actor is skipped, and the rest of the list still applies. A hit is
 * only presented here: it may trigger a reaction, it shows a flying number, and on a boss or elite
 * monster it can post a notice.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Applies the server's damage, buff and cooldown messages. Hit points change only through property updates.</summary>
static class CombatMessages
{
    /// <summary>The values of the skill table's type column for skills that a companion casts.</summary>
    const uint FollowerSkill = 31, OtherFollowerSkill = 51;

    static ActorManager Actors => ActorManager.Instance;

    public static void OnReceiveSyncDamageRsp(SyncActorDamageRsp message)
    {
        // Without a local player the whole message is dropped, because the player decides the kind
        // of number and the direction it flies in.
        if (Actors.Player is not { } player) return;
        foreach (var entry in message.actorDamages)
        {
            if (Actors.GetActorByUID(entry.uid) is not { } victim) continue;
            foreach (var hit in entry.damageList)
            {
                // A hit of 0 still shows its number but causes no reaction, and a victim that is
                // walking isn't interrupted.
                if (hit.damage != 0 && !victim.IsStartMove) Flinch(victim, player);
                if (victim == player) ShowNumber(player, EFlyNumType.DamageReceive, hit, Vector3.Zero);
                else ShowDamageDealt(victim, hit, victim.Pos - player.Pos);
            }
        }
    }

    public static void OnReceiveSyncAddBuffRsp(SyncAddBuffRsp message)
    {
        foreach (var entry in message.addList) Actors.GetActorByUID(entry.uid)?.AddBuff(entry.buffs);
    }

    public static void OnReceiveSyncUpdateBuffRsp(SyncUpdateBuffRsp message)
    {
        foreach (var entry in message.updateList) Actors.GetActorByUID(entry.uid)?.UpdateBuff(entry.buffs);
    }

    public static void OnReceiveSyncDelBuffRsp(SyncDelBuffRsp message)
    {
        foreach (var entry in message.delList) Actors.GetActorByUID(entry.uid)?.RemoveBuff(entry.buffs);
    }

    public static void AsynOnReceiveSyncCastBuffRsp(SyncCastBuffRsp message) =>
        Actors.GetActorByUID(message.uid)?.PlayBuffFx(message.buffId);

    public static void OnReceiveSkillCdRsp(SkillCdRsp message) => SkillsOnPlayerManager.Instance.SetCDFromSrv(message.cdList);

    static void Flinch(Actor victim, Actor player)
    {
        // The hurt motion is for the local player and for monsters whose row has noHit 0. A victim
        // without a row, such as an id the table lacks, fails the pattern and gets the effect in
        // the other branch.
        if (victim == player || MonsterTable.GetMonsEContByID(victim.TypeID) is { noHit: 0 })
        {
            victim.EnqueueCommand(new HurtMotionCommand(0));
        }
        else
        {
            victim.ActStateControl?.SeHurtEffectOrRimColor();
        }
    }

    static void ShowDamageDealt(Actor victim, PActorDamageInfo hit, Vector3 direction)
    {
        // A hit without a skill id isn't looked up and counts as not cast by a follower.
        var byFollower = hit.skillIdSpecified
            && SkillTable.GetSkillSumByID(hit.skillId) is { type: FollowerSkill or OtherFollowerSkill };
        ShowNumber(victim, byFollower ? EFlyNumType.DamageFollowerCast : EFlyNumType.DamageCast, hit, direction);
        // The number is already shown at this point, so the return only suppresses the notice: a
        // hit of 0 on a boss shows a number and posts nothing.
        if (byFollower || hit.damage <= 0 || victim.ActData is not OnLineMonsterData monster) return;
        if (monster.IsBoss() || monster.IsEliteMonster())
        {
            NotificationManager.Instance.PostMessage(ENotificationInfo.BossHurtBlood, monster.MonsterID);
        }
    }

    static void ShowNumber(Actor victim, EFlyNumType kind, PActorDamageInfo hit, Vector3 direction) =>
        FlynumManager.Instance.ShowFlyNum(new FlyNumRequest(victim, kind, (EHurtType)hit.damageType, hit.damage, direction));
}
