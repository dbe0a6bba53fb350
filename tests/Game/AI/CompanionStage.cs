/*
 * Prepares a running game in which companions and NPCs can be tested, with small tables in place
 * of the real content. The constructor builds a ControlStage from follower, constant and skill
 * rows, then redirects the script tables to a dictionary that tests can change. Tests alter an
 * owner's record with SetId, read the result with LinkOf, or use Add for a companion that can also
 * act. Commands and records take effect as the tests step the stage, and disposing it disposes the
 * ControlStage underneath.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using static Vorn.Game.Tests.MotionContent;

namespace Vorn.Game.Tests;

/// <summary>A <see cref="ControlStage"/> with the tables of companions. The player faces north.</summary>
sealed class CompanionStage : IDisposable
{
    /// <summary>
    /// The ranges are fed into the tables below and also used in the tests' expectations, so both
    /// sides change together.
    /// </summary>
    public const float IdleRange = 3, AttackTime = 3, GreetingDistance = 2;

    /// <summary>Skills with the indices 2, 5, 5 and 0, and a passive one with index 9.</summary>
    public const int Low = 1, High = 2, AlsoHigh = 3, Unranked = 4, Passive = 5;

    /// <summary>Each calls the dragon of the row with the same number.</summary>
    public const int OffsetDragon = 11, PlainDragon = 12, GarbledDragon = 13, MissingDragon = 14;

    /// <summary>
    /// Rows are found by table and id. A value has to be a uint, a float or a string, because its
    /// runtime type decides which setter ToField uses; a plain int would fail the cast to string.
    /// MissingDragon has no row here on purpose, as a test relies on the error that this causes.
    /// </summary>
    readonly Dictionary<(uint Table, int Id), (string Field, object Value)[]> scriptRows = new()
    {
        [(39, 1)] = [("idlerange", IdleRange), ("atktime", AttackTime)],
        [(46, OffsetDragon)] = [("entity", 205u), ("datumMarkOffset", "1,2.5,-1")],
        [(46, PlainDragon)] = [("entity", 205u), ("datumMarkOffset", "1,2")],
        [(46, GarbledDragon)] = [("entity", 205u), ("datumMarkOffset", "1,up,3")],
    };

    public CompanionStage()
    {
        // This has to come first: Player is read from Control. The idle range and attack time are
        // the same here as in script row (39, 1), so it does not matter which source an agent
        // reads.
        Control = new ControlStage(
            new FollowerBaseECont_Assemble { followerBaseEContList = { new() { idlerange = IdleRange, atktime = AttackTime } } },
            new ConstECont_Assemble
            {
                constEContList =
                {
                    new() { id = 30001, content = $"{IdleRange}" }, new() { id = 40002, content = $"{GreetingDistance}" },
                },
            },
            SkillRows());
        // The dictionary is searched at each call, so a row set later is found by the next read.
        // An unknown row gives an empty list and not null.
        Shared.Of<ScriptTables>().Rows = (table, id) => [.. scriptRows.GetValueOrDefault((table, id), []).Select(ToField)];
        // Tests state offsets along the world axes, which holds only while the player faces +Z.
        Player.ToFaceDir = Vector3.UnitZ;
    }

    public ControlStage Control { get; }

    public Actor Player => Control.Player;

    /// <summary>
    /// Pass only the five companion kinds: whatever is not listed, such as a dragon, would read
    /// pet2.
    /// </summary>
    public static Actor? LinkOf(Actor owner, EActorType kind) => kind switch
    {
        EActorType.Follower => owner.follower,
        EActorType.Baby => owner.baby,
        EActorType.Escort => owner.escort,
        EActorType.Pet => owner.pet,
        _ => owner.pet2,
    };

    /// <summary>Changes the owner's record, as a message from the server does.</summary>
    public static void SetId(Actor owner, EActorType kind, int id) => _ = kind switch
    {
        EActorType.Follower => owner.ActData.FollowerID = id,
        EActorType.Baby => owner.ActData.BabyId = id,
        EActorType.Escort => owner.ActData.EscortID = id,
        EActorType.Pet => owner.ActData.PetEntityID = id,
        _ => owner.ActData.PetEntityID2 = id,
    };

    /// <summary>
    /// Replaces the whole row and does not merge fields. Call it before creating the actor or agent
    /// that reads the row. A row without fields looks the same to a reader as a missing one.
    /// </summary>
    public void SetRow(uint table, int id, params (string Field, object Value)[] fields) => scriptRows[(table, id)] = fields;

    /// <summary>Gives the player a companion with a model and an agent, at an offset from the player.</summary>
    public Actor Add(EActorType kind, Vector3 offset)
    {
        // Changing the record creates the companion at once, so the link can be read in the next
        // line.
        SetId(Player, kind, 1);
        var companion = LinkOf(Player, kind)!;
        companion.Pos = Player.Pos + offset;
        // The left side is evaluated first, so the companion already has its model when the
        // agent's constructor runs.
        Embody(companion).aiAgent = kind switch
        {
            EActorType.Follower => new FollowerAIAgent(companion),
            EActorType.Baby => new BabyAIAgent(companion),
            EActorType.Escort => new EscortAIAgent(companion),
            EActorType.Pet => new PetAIAgent(companion),
            _ => new Pet2AIAgent(companion),
        };
        return companion;
    }

    /// <summary>Makes the player play a skill motion at a target.</summary>
    public void Cast(uint target = 0) =>
        Player.EnqueueCommand(new SkillIndexMotionCommand(0) { startPos = Player.Pos, dir = Vector3.UnitZ, targetID = target });

    public void Step(float seconds = 1 / 60f) => Control.Step(seconds);

    public void Dispose() => Control.Dispose();

    static SkillSumEContCS_Assemble SkillRows()
    {
        var table = new SkillSumEContCS_Assemble();
        // Ids count up from Low while the indices come from the list: the fourth entry becomes id
        // 4 with index 0. Only the last one, with id 5, gets cast type 1. Two rows share index 5,
        // which lets tests cover a tie.
        table.skillSumEContCSList.AddRange(((uint[])[2, 5, 5, 0, 9]).Select(static (index, i) =>
            new SkillSumEContCS { id = (uint)(Low + i), index = index, cd = 60, castype = Low + i == Passive ? 1u : 0 }));
        // Gives ids 11 to 14, each naming itself as its dragon. MissingDragon is included, so its
        // skill is found and only its dragon row is absent.
        table.skillSumEContCSList.AddRange(Enumerable.Range(OffsetDragon, 4).Select(static id =>
            new SkillSumEContCS { id = (uint)id, legendDragonSkill = (uint)id }));
        return table;
    }

    static TableDataReq ToField((string Name, object Value) field)
    {
        var record = new TableDataReq();
        // The fields are boxed, so the value must have exactly the type tested here; a number is
        // not converted.
        if (field.Value is uint whole) record.SetUIntData(field.Name, whole);
        else if (field.Value is float number) record.SetFloatData(field.Name, number);
        else record.SetStringData(field.Name, (string)field.Value);
        return record;
    }
}
