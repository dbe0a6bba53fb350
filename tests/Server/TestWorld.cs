/*
 * Builds the small game world on which the server tests rely, and packs it into a zip archive.
 * Write stores the baked navigation mesh, the node file of each map, the rules from the other test
 * classes and the encoded tables from Tables. The four maps differ in their nodes and table rows
 * but share one mesh. Positions, ids and counts here are repeated as expected values in the tests,
 * so a change here can break tests elsewhere.
 */
using System.Drawing;
using System.IO.Compression;
using System.Text;
using CusProtobuf;
using Vorn.Navigation;
using Vorn.Protocol;

namespace Vorn.Server.Tests;

/// <summary>
/// A world file with four maps on one flat field of 80 m by 30 m. A wall runs along x = 10 from the southern edge to z = 10.
/// </summary>
static class TestWorld
{
    /// <summary>
    /// The node files below repeat these ids as plain numbers in toCopyID, so both must change
    /// together.
    /// </summary>
    public const int Field = 1, Dungeon = 2, ClosedMap = 3, Arena = 4;

    /// <summary>
    /// Portal 20 leads to the dungeon's point 10. Whoever comes back arrives at point 11, which is
    /// 4 m from the portal and so outside its radius of 1 m.
    /// </summary>
    const string FieldNodes = """
        {
          "playerBornVOArray": [
            { "id": 10, "position": [1, 0, 1], "faceAngle": 0 }, { "id": 11, "position": [-10, 0, 5], "faceAngle": 90 }],
          "virtualPointArray": [{ "id": 1, "position": [30, 0, 1], "faceAngle": 0 }],
          "npcBornArray": [{ "id": 30, "position": [5, 0, 5], "npcTypeID": 1, "npcFaceAngle": 180 }],
          "safeAreaVOArray": [{ "id": 21, "minVector": [-38, -14], "maxVector": [-34, -6], "angle": 0 }],
          "transferOutVOArray": [{ "id": 20, "position": [-10, 0, 1], "radius": 1, "toCopyID": 2, "toBornPointID": 10 }]
        }
        """;

    /// <summary>
    /// An arriving player sees three entities here: the two monsters of node 50 and the collectable
    /// of node 60. Several tests count on that number.
    /// </summary>
    const string DungeonNodes = """
        {
          "playerBornVOArray": [{ "id": 10, "position": [2, 0, 2], "faceAngle": 0 }],
          "transferOutVOArray": [{ "id": 20, "position": [2, 0, 0], "radius": 1, "toCopyID": 1, "toBornPointID": 11 }],
          "collectVOArray": [{ "id": 60, "position": [3, 0, 2], "type": 1 }],
          "npcMonsVOArray": [
            { "id": 50, "position": [8, 0, 8], "radius": 5, "count": 2, "monsterTypeID": 7, "monsterFaceAngle": 0 }]
        }
        """;

    /// <summary>
    /// Null marks a spot as not walkable, and 0 is the ground's height. The point's Y is the
    /// world's z: (10, 5) lies in the wall, while (10, 12) is open. The wall is 1 m thick and
    /// leaves a passage 5 m wide at the northern edge, from z = 10 to z = 15.
    /// </summary>
    static readonly byte[] navigation = NavMeshBaker.Bake(
        new RectangleF(-40, -15, 80, 30), static point => MathF.Abs(point.X - 10) < 0.5f && point.Y < 10 ? null : 0)!.ToArray();

    /// <summary>
    /// Items 1001 and 1002 are the reward and the gift of task 1 in TaskTests.Rules.
    /// </summary>
    static readonly ItemECont_Assemble items = new()
    {
        itemEContList =
        {
            new() { id = 1001, stack = 1, goldPrice = 120 },
            new() { id = 1002, stack = 1, goldPrice = 110 },
            new() { id = 2001, stack = 99, goldPrice = 5, useType = "buff", useValue = $"{TestFights.Healing}" },
            new() { id = 3001, stack = 10, goldPrice = 20, useType = "coins", useValue = "88" },
            new() { id = 3002, stack = 50, goldPrice = 15 },
            new() { id = 6000, stack = 1, goldPrice = 60 },
        },
    };

    static readonly ConstECont_Assemble constants = new()
    {
        constEContList = { new() { id = 43010, content = "10" }, new() { id = 43011, content = "60" } },
    };

    /// <summary>
    /// Must stay below items and constants: static initializers run in the order of the text, and
    /// both would still be null further up.
    /// </summary>
    public static BagRules Bags { get; } = new(items.itemEContList, constants.constEContList);

    /// <summary>Writes the file into the folder and returns its path.</summary>
    public static string Write(string folder)
    {
        var path = Path.Combine(folder, "world.zip");
        // The archive gets its directory when it is disposed, which happens as the method returns.
        // The caller therefore receives the path of a complete file.
        using var archive = new ZipArchive(File.Create(path), ZipArchiveMode.Create);
        Add("nav/field.navmesh", navigation);
        Add($"maps/{Field}.json", Encoding.UTF8.GetBytes(FieldNodes));
        Add($"maps/{Dungeon}.json", Encoding.UTF8.GetBytes(DungeonNodes));
        // This map has the field's nodes as well; what sets it apart is the level of 99 in its
        // table row.
        Add($"maps/{ClosedMap}.json", Encoding.UTF8.GetBytes(FieldNodes));
        Add($"maps/{Arena}.json", Encoding.UTF8.GetBytes(FieldNodes));
        Add("looks.json", Encoding.UTF8.GetBytes(LookTests.Looks));
        Add("rules.json", Encoding.UTF8.GetBytes(TestFights.Rules));
        Add("tasks.json", Encoding.UTF8.GetBytes(TaskTests.Rules));
        foreach (var (entity, json) in TestFights.Timings) Add($"skills/{entity}.json", Encoding.UTF8.GetBytes(json));
        // The entry's name comes from the type's name up to the underscore, in lower case:
        // ItemECont_Assemble becomes exlfile/itemecont.bytes. Renaming a message type would thus
        // rename its entry.
        foreach (var table in Tables())
            Add($"exlfile/{table.GetType().Name.Split('_')[0].ToLowerInvariant()}.bytes", MessageCodec.Encode(table));
        return path;

        // Closes the entry before returning, because an archive in Create mode can have only one
        // entry open at a time.
        void Add(string name, byte[] content)
        {
            using var entry = archive.CreateEntry(name).Open();
            entry.Write(content);
        }
    }

    /// <summary>
    /// Tables without rows are listed too, so that the archive has an entry for them. The navName
    /// of every map is the name of the one mesh file that Write adds.
    /// </summary>
    static Message[] Tables() =>
    [
        items,
        constants,
        new MapUnlockECont_Assemble(),
        new DupConfigEContCS_Assemble
        {
            dupConfigEContCSList =
            {
                new() { id = Field, dupType = 1, navName = "field" },
                new() { id = Dungeon, dupType = 2, dupGroup = 2, navName = "field" },
                new() { id = ClosedMap, dupType = 1, dupLvl = 99, navName = "field" },
                new() { id = Arena, dupType = 4, navName = "field" },
            },
        },
        new MorphECont_Assemble(),
        new MorphSkillECont_Assemble(),
        new CharactorBaseInfoECont_Assemble
        {
            charactorBaseInfoEContList =
            {
                new() { id = 1, entityID = 1, model = 1, movespeed = 500, autospeed = 1200, extraSkill = "[14]" },
                new() { id = 2, entityID = 1, model = 1, movespeed = 500, autospeed = 1100 },
            },
        },
        new ModelInfoECont_Assemble
        {
            modelInfoEContList = { new() { id = 1, width = 0.4f }, new() { id = 2, width = 0.5f, speed = 300 } },
        },
        new MainIconECont_Assemble { mainIconEContList = { new() { id = 4 }, new() { id = 5 } } },
        new GuideECont_Assemble { guideEContList = { new() { id = 101, guideType = 1 }, new() { id = 201, guideType = 1 } } },
        .. TestFights.Tables(),
    ];
}
