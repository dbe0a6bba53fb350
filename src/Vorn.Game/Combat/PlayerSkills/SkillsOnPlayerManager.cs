using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// The local player's skills: the button panel, the priority list of automatic battle and the companions' skills. The scripts
/// fill it and the AI agents read it. It also keeps cooldowns and the automatic-battle switch for an agent that is built later.
/// </summary>
public sealed class SkillsOnPlayerManager
{
    /// <summary>The number of slots of a panel.</summary>
    public const int maxSkillCount = 6;

    readonly int[] skillOnActorForManual = new int[maxSkillCount], skillOnActorForManualInTransState = new int[maxSkillCount];
    readonly List<int> aiCanUseUnlockedSkill = [], aiCanUseUnlockedSkillInTransState = [];
    readonly List<SkillCD> skillCDFromSrvList = [];

    /// <summary>Keyed by job, or by the entity id of a morph or costume.</summary>
    readonly Dictionary<int, SkillsInCollect[]> aiCanUseSkillDic = [];

    (bool isActive, bool isForce)? requestedAIState;

    [ForScripts] public static SkillsOnPlayerManager Instance => Shared.Of<SkillsOnPlayerManager>();

    public bool IsInTansState => ActorManager.Instance.Player is { } player && IsFinished(player.transTask); // sic

    /// <summary>The panel in use: a skill id for each slot, 0 for an empty slot.</summary>
    public int[] AllManualSkillIDS => IsInTansState ? skillOnActorForManualInTransState : skillOnActorForManual;

    /// <summary>The skills of automatic battle, highest priority first.</summary>
    public List<int> AiCanUsedSkillsUnlocked => IsInTansState ? aiCanUseUnlockedSkillInTransState : aiCanUseUnlockedSkill;

    public int[] SkillsUnlocked { get; private set; } = [];

    public List<int> SkillOnFollowers { get; } = [];

    public List<int> SkillsOnBabys { get; } = []; // sic

    /// <summary>Set when the list has changed; the companion's AI clears it.</summary>
    public bool isFollowerDataDirty { get; set; }

    /// <inheritdoc cref="isFollowerDataDirty"/>
    public bool isBabyDataDirty { get; set; }

    public void Init() => Reset();

    public void Reset()
    {
        Array.Clear(skillOnActorForManual);
        Array.Clear(skillOnActorForManualInTransState);
        aiCanUseUnlockedSkill.Clear();
        aiCanUseUnlockedSkillInTransState.Clear();
        skillCDFromSrvList.Clear();
        requestedAIState = null;
    }

    public void Destroy() => Shared.Forget<SkillsOnPlayerManager>();

    /// <summary>Does nothing; scripts fill the panel with <see cref="SetSingleSkillID"/>.</summary>
    [ForScripts] public void SetAllSkillIDS(int[]? allSkills) { }

    [ForScripts]
    public void SetSingleSkillID(int skillIndex, int skillID)
    {
        if (IsSlot(skillIndex)) skillOnActorForManual[skillIndex] = skillID;
    }

    /// <summary>Returns -1 for an empty slot.</summary>
    [ForScripts]
    public int GetSkillIDByIndex(int index)
    {
        if (IsSlot(index)) return AllManualSkillIDS[index] is not 0 and var id ? id : -1;
        CustomDebug.LogError($"{index}越界");
        return -1;
    }

    [ForScripts] public void SetFollowerSkillIDS(int[]? allSkills) => isFollowerDataDirty |= Match(SkillOnFollowers, allSkills);

    [ForScripts] public void SetBabySkillIDs(int[]? allSkills) => isBabyDataDirty |= Match(SkillsOnBabys, allSkills);

    [ForScripts]
    public void UpdateUnlockSkills(int[]? unlockedSkillArray)
    {
        SkillsUnlocked = unlockedSkillArray ?? [];
        aiCanUseUnlockedSkill.Clear();
        foreach (var slot in SlotsOf(UserDataManager.Instance.roleType, "职业：") ?? [])
        {
            if (slot.GetUnlocked(SkillsUnlocked) is > 0 and var id) aiCanUseUnlockedSkill.Add(id);
        }
    }

    /// <summary>Parses the skill slots of the auto-fight table.</summary>
    public void AnalyseAllAICanUseSkills()
    {
        aiCanUseSkillDic.Clear();
        foreach (var (id, row) in SkillTable.GetAllAutoFightByJob() ?? [])
        {
            aiCanUseSkillDic[(int)id] = SkillsInCollect.GetCollectInfos(row.skillIndex);
        }
    }

    /// <summary>Rebuilds the priority list and the panel of the player's morph. Its skills need no unlocking.</summary>
    public void UpdateSkillsInTransState()
    {
        aiCanUseUnlockedSkillInTransState.Clear();
        if (ActorManager.Instance.Player is not { } player) return;
        var task = IsFinished(player.trankCrossDess) ? player.trankCrossDess : player.transTask;
        if (!IsFinished(task)) return;
        foreach (var slot in SlotsOf((int)task!.targetEntityID, "变身：") ?? [])
        {
            if (slot.ids is [> 0 and var id, ..]) aiCanUseUnlockedSkillInTransState.Add(id);
        }
        var panel = skillOnActorForManualInTransState;
        // A morph without skills of its own keeps the basic attack, which the player's agent has put into the first slot.
        var skills = MorphTable.GetMorphSkillByID(player.ActData.ChModel) is { Length: > 0 } own ? own : [panel[0]];
        for (var i = 0; i < maxSkillCount; i++) panel[i] = skills.ElementAtOrDefault(i);
    }

    /// <summary>Passes the server's cooldowns to the player's agent, or keeps them until there is one.</summary>
    public void SetCDFromSrv(List<PSkillCd> cdList)
    {
        if (ActorManager.Instance.Player is not { } player || cdList.Count == 0) return;
        var agent = player.aiAgent as PlayerAIAgent;
        if (agent == null) skillCDFromSrvList.Clear();
        // Kept records are applied again whenever the agent is rebound, so they have to stay up to date.
        var keep = agent == null || skillCDFromSrvList.Count > 0;
        foreach (var entry in cdList)
        {
            agent?.SetSkillID(entry.skillId, entry.cdTime);
            if (keep) Keep(new SkillCD(entry.skillId, entry.cdTime));
        }
    }

    /// <summary>Returns the kept cooldowns; null if there are none.</summary>
    public List<SkillCD>? GetCDFromSrv() => skillCDFromSrvList.Count > 0 ? skillCDFromSrvList : null;

    /// <summary>Switches automatic battle, and remembers the request for <see cref="ApplyCacheAIState"/>.</summary>
    public void ChangeAIState(bool active, bool force)
    {
        requestedAIState = (active, force);
        if (ActorManager.Instance.Player is { IsDead: false, aiAgent: PlayerAIAgent agent }) agent.ChangeAIState(active, force);
    }

    public void ApplyCacheAIState()
    {
        if (requestedAIState is var (active, force)) ChangeAIState(active, force);
    }

    static bool IsSlot(int index) => index is >= 0 and < maxSkillCount;

    static bool IsFinished(TransformTask? task) => task?.state == TransformTask.ETransTaskState.TransFinish;

    /// <summary>Gives the list exactly these ids; ids that stay keep their order. Returns whether the list changed.</summary>
    static bool Match(List<int> list, int[]? ids)
    {
        ids ??= [];
        var removed = list.RemoveAll(id => !ids.Contains(id));
        var added = ids.Except(list).ToArray();
        list.AddRange(added);
        return removed + added.Length > 0;
    }

    /// <param name="label">What the key is, for the log.</param>
    SkillsInCollect[]? SlotsOf(int key, string label)
    {
        // Signing out destroys this instance, whereas the table stays loaded.
        if (aiCanUseSkillDic.Count == 0) AnalyseAllAICanUseSkills();
        if (!aiCanUseSkillDic.TryGetValue(key, out var slots)) CustomDebug.Log($"{label}{key}的ai可释放技能未配置");
        return slots;
    }

    void Keep(SkillCD record)
    {
        var index = skillCDFromSrvList.FindIndex(kept => kept.skillID == record.skillID);
        if (index < 0) skillCDFromSrvList.Add(record);
        else skillCDFromSrvList[index] = record;
    }
}
