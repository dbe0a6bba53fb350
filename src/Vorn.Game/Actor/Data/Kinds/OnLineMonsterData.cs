using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

[ForScripts]
public sealed class OnLineMonsterData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet)
{
    const int Elite = 2, Boss = 3;

    // The first number of a special-name entry.
    const int ShowsCamp = 1, ShowsAnger = 2;

    // Where a name is shown; also the index of its format in an entry that shows the camp.
    const int BossBar = 1, Overhead = 2;

    const int NoCampText = 128016;

    public override EActorType ActorType => EActorType.Monster;

    public int MonsterType { get; set; }

    /// <summary>The number of bars that show a boss's health.</summary>
    public int BossBloodLine { get; set; }

    /// <summary>Adds the camp or the anger to a monster's name, if its table row has a special name.</summary>
    /// <param name="type">1 for the boss bar, 2 for the overhead name.</param>
    public static string? CheckMonsterSpecialName(Actor? target, string? name, int type)
    {
        if (target is null || MonsterTable.GetMonsEContByID(target.TypeID) is not { } row) return name;
        return MonsterTable.GetSpecailNameArray(target.TypeID) switch
        {
            [ShowsAnger, var text, ..] when TextTable.GetTextByID(text) is { Length: > 0 } format =>
                CustomDebug.SafeFormat(format, name, row.angry),
            [ShowsCamp, ..] entry when (uint)type < entry.Length
                && TextTable.GetTextByID(entry[type]) is { Length: > 0 } format =>
                WithCamp(format, name, target.ActData.campID, type),
            _ => name,
        };
    }

    public bool IsBoss() => MonsterType == Boss;

    public bool IsEliteMonster() => MonsterType == Elite;

    /// <summary>A boss has its own bar, and gets an overhead name only if that name is special.</summary>
    public bool NeedShowNameHud() => !IsBoss() || MonsterTable.GetMonsEContByID(TypeID) is { constName.Length: > 0 };

    public override void SetBaseInfo()
    {
        if (MonsterTable.GetMonsEContByID(TypeID) is not { } row) return;
        RushSpeed = 0;
        MonsterType = (int)row.type;
        EntityID = row.entityID;
        ReadName();
        BossBloodLine = (int)row.hpline;
        gotWeapons = false;
        if (row.belongingsSpecified) SetPropOnActor(row.belongings);
    }

    public override void SetModelInfo() => UseModel(MonsterTable.GetModelInfoByMonsterID(TypeID));

    internal override void ReadName()
    {
        if (MonsterTable.GetMonsEContByID(TypeID) is { } row) NickName = TextTable.GetTextByID((int)row.nameid);
    }

    static string WithCamp(string format, string? name, int camp, int type)
    {
        var dungeon = DupDataManager.Instance;
        var campName = camp == 0 ? TextTable.GetTextByID(NoCampText) : dungeon.GetCampName(camp);
        return type switch
        {
            Overhead => CustomDebug.SafeFormat(format, dungeon.GetCampServerName(camp), name, campName),
            BossBar => CustomDebug.SafeFormat(format, name, campName),
            _ => format,
        };
    }
}
