using CusProtobuf;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Mirrors the buffs that the server has put on one actor, and shows their effects. Changes to the local player's visible buffs
/// are posted on the bus.
/// </summary>
public sealed class BuffOnActor(Actor actor)
{
    /// <summary>In order of arrival, one record per buff id.</summary>
    readonly List<BuffInfo> buffOnActor = [];

    readonly int protectBuffID = ConstTable.ProtectID;

    /// <summary>Null after <see cref="Destroy"/>.</summary>
    BuffFXOnActor? buffFXOnActor = new(actor);

    static UIPoolManager Pool => UIManager.Instance.UIPool;

    public void Init() { }

    public void Update() { }

    /// <summary>Returns the live list.</summary>
    public List<BuffInfo> GetAllBuffOnActor() => buffOnActor;

    /// <returns>The index of the buff's record, or -1.</returns>
    public int FindBuffInLocalList(int buffId)
    {
        for (var i = 0; i < buffOnActor.Count; i++)
        {
            if (buffOnActor[i].buffId == buffId) return i;
        }
        return -1;
    }

    public bool ContainProtectBuff() => FindBuffInLocalList(protectBuffID) >= 0;

    /// <summary>A buff that is already listed is updated in place.</summary>
    public void AddBuff(List<PBuffInfo>? buffInfoList)
    {
        if (buffInfoList == null || buffFXOnActor == null)
        {
            CustomDebug.LogError($"AddBuff buffInfoList：{buffInfoList},buffFXOnActor:{buffFXOnActor}");
            return;
        }
        Store(buffInfoList, ENotificationInfo.AddBuff, missingRowError: "*******找不到buff配置：");
        // A listener may have destroyed the actor.
        foreach (var entry in buffInfoList) buffFXOnActor?.BuffStart(entry.buffId);
    }

    /// <summary>Also adds the buffs that are not listed, but starts no effect.</summary>
    public void UpdateBuff(List<PBuffInfo>? buffInfoList)
    {
        if (buffInfoList != null && buffFXOnActor != null) Store(buffInfoList, ENotificationInfo.UpdateBuff, null);
    }

    /// <summary>Stops the effect of every id, listed or not.</summary>
    public void RemoveBuff(List<int>? toRemoveBuff)
    {
        if (toRemoveBuff == null || buffFXOnActor == null)
        {
            CustomDebug.LogError(
                $"RemoveBuff toRemoveBuff：{toRemoveBuff},buffOnActor:{buffOnActor},buffFXOnActor:{buffFXOnActor}");
            return;
        }
        var changes = BeginChanges();
        foreach (var id in toRemoveBuff)
        {
            var index = FindBuffInLocalList(id);
            if (index < 0) continue;
            NoteChange(changes, buffOnActor[index], missingRowError: "找不到buff配置：");
            Pool.EnterPool(buffOnActor[index]);
            buffOnActor.RemoveAt(index);
        }
        Post(ENotificationInfo.RemoveBuff, changes);
        foreach (var id in toRemoveBuff) buffFXOnActor?.BuffStop(id);
    }

    public void PlayBuffFx(int buffId) => buffFXOnActor?.PlayBuffFx(buffId);

    /// <summary>Starts the effects of all buffs on a newly built model.</summary>
    public void ShowBuffOnEntityCreate()
    {
        if (buffFXOnActor == null) return;
        buffFXOnActor.Reset();
        foreach (var buff in buffOnActor) buffFXOnActor.BuffStart(buff.buffId);
    }

    /// <summary>Stops the local player and disables its input. The server's messages stop other actors.</summary>
    public void AddDizzy()
    {
        if (actor is not { IsUnderPlayControl: true, aiAgent: { } agent }) return;
        agent.ResetSkill();
        actor.EnqueueCommand(IdleMotionCommand.InPlace(actor));
        PlayerIToAController.Instance.ChangeModel(EPlayerInputModel.Disable);
    }

    public void RemoveDizzy()
    {
        if (actor.IsUnderPlayControl) PlayerIToAController.Instance.ChangeToLastModel();
    }

    public void Destroy()
    {
        foreach (var buff in buffOnActor) Pool.EnterPool(buff);
        buffOnActor.Clear();
        buffFXOnActor?.Destroy();
        buffFXOnActor = null;
    }

    static BuffChanges BeginChanges()
    {
        var changes = Pool.GetBuffChanges();
        changes.Clear();
        return changes;
    }

    static void Post(ENotificationInfo notice, BuffChanges changes)
    {
        if (changes.count > 0) NotificationManager.Instance.PostMessage(notice, changes);
    }

    void Store(List<PBuffInfo> entries, ENotificationInfo notice, string? missingRowError)
    {
        var changes = BeginChanges();
        foreach (var entry in entries)
        {
            var index = FindBuffInLocalList(entry.buffId);
            var record = index >= 0 ? buffOnActor[index] : Pool.GetBuffInfo();
            record.SetData(entry);
            if (index < 0) buffOnActor.Add(record);
            NoteChange(changes, record, missingRowError);
        }
        Post(notice, changes);
    }

    /// <param name="missingRowError">Logged with the id of a buff that has no table row; null to log nothing.</param>
    void NoteChange(BuffChanges changes, BuffInfo record, string? missingRowError)
    {
        if (!actor.IsUnderPlayControl) return;
        var row = BuffTable.GetBuffInfo(record.buffId);
        if (row is { isShow: 1 }) changes.Add(record);
        else if (row == null && missingRowError != null) CustomDebug.LogError($"{missingRowError}{record.buffId}");
    }
}
