using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// Remembers the life and buffs that one client was last sent for each creature, and sends the differences. Any number of
/// changes between two updates therefore costs one entry, and a skipped update loses nothing.
/// </summary>
sealed class StatusSync(Outbox outbox)
{
    readonly Dictionary<Creature, (CreatureStatus Status, Buff[] Buffs)> sent = [];

    /// <summary>Call when the creature's complete description is sent.</summary>
    public void Add(Creature creature) => sent[creature] = (CreatureStatus.Of(creature), creature.Buffs.All);

    public void Remove(Creature creature) => sent.Remove(creature);

    public void SendLife(Creature creature)
    {
        var (before, status) = (sent[creature], CreatureStatus.Of(creature));
        if (status == before.Status) return;
        outbox.Batch<SyncActorPropRsp>().updateList.Add(status.ToUpdate(creature, status.Level != before.Status.Level));
        sent[creature] = (status, before.Buffs);
    }

    public void SendBuffs(Creature creature)
    {
        var ((status, before), buffs) = (sent[creature], creature.Buffs.All);
        if (buffs == before) return;
        sent[creature] = (status, buffs);
        var changed = buffs.Except(before).ToLookup(buff => Array.Exists(before, old => old.Id == buff.Id));
        if (changed.Contains(false)) outbox.Batch<SyncAddBuffRsp>().addList.Add(ToList(creature, changed[false]));
        if (changed.Contains(true)) outbox.Batch<SyncUpdateBuffRsp>().updateList.Add(ToList(creature, changed[true]));
        var ended = new PDelBuff { uid = creature.Uid };
        ended.buffs.AddRange(before.Select(static buff => buff.Id).Except(buffs.Select(static buff => buff.Id)));
        if (ended.buffs.Count > 0) outbox.Batch<SyncDelBuffRsp>().delList.Add(ended);
    }

    static PFighterBuffList ToList(Creature creature, IEnumerable<Buff> buffs)
    {
        var list = new PFighterBuffList { uid = creature.Uid };
        list.buffs.AddRange(buffs.Select(static buff => buff.ToMessage()));
        return list;
    }
}
