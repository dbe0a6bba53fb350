using System.IO.Compression;
using System.Text.Json;
using CusProtobuf;
using Vorn.Navigation;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>
/// All that the server knows about the world, from the zip archive that "packer publish" derives from the content:
/// exlfile/TABLE.bytes as the client has them, maps/ID.json with each map's nodes, courses/ID.json with a dungeon's phases,
/// nav/NAME.navmesh, skills/ENTITY.json with the timing of each entity's skills, rules.json, looks.json and tasks.json.
/// </summary>
sealed class WorldFile
{
    const string TableSuffix = "_Assemble";

    readonly Dictionary<string, byte[]> entries;

    WorldFile(Dictionary<string, byte[]> entries)
    {
        this.entries = entries;
        Looks = entries.TryGetValue("looks.json", out var looks) ? LookBook.Read(looks) : LookBook.Empty;
        Bags = new BagRules(Table<ItemECont_Assemble>().itemEContList, Table<ConstECont_Assemble>().constEContList, Looks);
        // The login map, which has no navigation mesh, exists only on the client.
        Maps = Table<DupConfigEContCS_Assemble>().dupConfigEContCSList.Where(static row => !string.IsNullOrEmpty(row.navName))
            .ToDictionary(static row => (int)row.id, ReadMap);
        Home = Maps.Values.Where(static map => map.IsOutdoor).MinBy(static map => map.Row.id)
            ?? throw new InvalidDataException("it has no outdoor map");
        Functions = [.. Table<MainIconECont_Assemble>().mainIconEContList.Select(static row => (int)row.id)];
        TutorialSteps = [.. Table<GuideECont_Assemble>().guideEContList.Select(static row => (int)row.id)];
        Levels = [.. Table<CharactorExpECont_Assemble>().charactorExpEContList.OrderBy(static row => row.lvl)
            .Select(static row => (long)row.expmax)];
        Rules = FightRules.Read(Entry("rules.json"), Bags);
        Tasks = entries.TryGetValue("tasks.json", out var tasks) ? TaskRule.ReadAll(tasks, Bags) : [];
        var models = Table<ModelInfoECont_Assemble>().modelInfoEContList.ToDictionary(static row => row.id);
        var skills = Table<SkillSumEContCS_Assemble>().skillSumEContCSList.ToDictionary(static row => row.id);
        var effects = Table<SkillEffectEContCS_Assemble>().skillEffectEContCSList.ToDictionary(static row => row.id);
        var book = new SkillBook(skills, effects, Rules, entity => entries.GetValueOrDefault($"skills/{entity}.json"));
        Careers = Table<CharactorBaseInfoECont_Assemble>().charactorBaseInfoEContList.ToDictionary(
            static row => (int)row.id, row => new Career(row, models[row.model], Rules.Careers[(int)row.id], book.OfCareer(row)));
        var morphs = Table<MorphECont_Assemble>().morphEContList.ToDictionary(static row => row.id);
        MorphSkills = Table<MorphSkillECont_Assemble>().morphSkillEContList
            .ToDictionary(static row => (int)row.id, row => book.OfMorph(morphs[row.id].entityID, row.skill));
        CompanionAttacks = Looks.Items.SelectMany(static item => item.Values)
            .Where(static set => set.Key is LookProperty.Follower or LookProperty.Baby or LookProperty.Dragon)
            .SelectMany(static set => set.Value).Distinct()
            .SelectMany(entity => book.OfEntity((uint)entity).Take(1), KeyValuePair.Create).ToDictionary();
        Monsters = Table<MonsterEContCS_Assemble>().monsterEContCSList.ToDictionary(
            static row => row.id,
            row => new MonsterKind(row, models[row.model], Rules.Monsters[row.id], book.OfEntity(row.entityID)));
    }

    public IReadOnlyDictionary<int, MapData> Maps { get; }

    /// <summary>Where new roles start and dungeons lead back to: the outdoor map with the lowest id.</summary>
    public MapData Home { get; }

    public IReadOnlyDictionary<int, Career> Careers { get; }

    public IReadOnlyList<int> Functions { get; }

    public IReadOnlyList<int> TutorialSteps { get; }

    public IReadOnlyDictionary<uint, MonsterKind> Monsters { get; }

    /// <summary>The experience that completes each level, from level 1 to the highest.</summary>
    public IReadOnlyList<long> Levels { get; }

    public FightRules Rules { get; }

    public BagRules Bags { get; }

    public IReadOnlyList<TaskRule> Tasks { get; }

    public LookBook Looks { get; }

    /// <summary>The skills that replace those of the career, by morph.</summary>
    public IReadOnlyDictionary<int, Skill[]> MorphSkills { get; }

    /// <summary>The first skill of each companion that fights, by its entity.</summary>
    public IReadOnlyDictionary<int, Skill> CompanionAttacks { get; }

    /// <exception cref="IOException">The file is missing or damaged.</exception>
    public static WorldFile Read(string path)
    {
        try
        {
            using var archive = ZipFile.OpenRead(path);
            return new WorldFile(archive.Entries.ToDictionary(static entry => entry.FullName, Extract));
        }
        catch (Exception e) when (e is InvalidDataException or JsonException or BrokenMessageException or ArgumentException
            or KeyNotFoundException or FormatException)
        {
            throw new IOException($"The world file '{path}' is damaged: {e.Message}", e);
        }
    }

    static byte[] Extract(ZipArchiveEntry entry)
    {
        using var content = entry.Open();
        using var copy = new MemoryStream();
        content.CopyTo(copy);
        return copy.ToArray();
    }

    MapData ReadMap(DupConfigEContCS row) =>
        new(row, MapNodes.Read(Entry($"maps/{row.id}.json")), NavMeshSerializer.Read(Entry($"nav/{row.navName}.navmesh")))
        {
            Phases = entries.TryGetValue($"courses/{row.id}.json", out var course) ? Phase.ReadCourse(course, Bags) : [],
            Listing = Table<MapUnlockECont_Assemble>().mapUnlockEContList.Find(listing => listing.id == row.id),
        };

    T Table<T>() where T : Message, new() =>
        MessageCodec.Decode<T>(Entry($"exlfile/{typeof(T).Name[..^TableSuffix.Length].ToLowerInvariant()}.bytes"));

    byte[] Entry(string name) => entries.GetValueOrDefault(name) ?? throw new InvalidDataException($"it has no '{name}'");
}
