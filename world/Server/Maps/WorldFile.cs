using System.IO.Compression;
using System.Text.Json;
using CusProtobuf;
using Vorn.Navigation;
using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>A map that players can enter. <see cref="NavMeshSerializer.Reconstitute"/> builds its mesh for queries.</summary>
sealed record MapData(DupConfigEContCS Row, MapNodes Nodes, NavMeshSerializer Navigation)
{
    public bool IsOutdoor => (int)Row.dupType == 1;
}

/// <summary>
/// All that the server knows about the world, from the zip archive that "packer publish" derives from the content:
/// exlfile/TABLE.bytes as the client has them, maps/ID.json with each map's nodes, and nav/NAME.navmesh.
/// </summary>
sealed class WorldFile
{
    const string TableSuffix = "_Assemble";

    readonly Dictionary<string, byte[]> entries;

    WorldFile(Dictionary<string, byte[]> entries)
    {
        this.entries = entries;
        // The login map, which has no navigation mesh, exists only on the client.
        Maps = Table<DupConfigEContCS_Assemble>().dupConfigEContCSList.Where(static row => !string.IsNullOrEmpty(row.navName))
            .ToDictionary(static row => (int)row.id, row => new MapData(
                row, MapNodes.Read(Entry($"maps/{row.id}.json")), NavMeshSerializer.Read(Entry($"nav/{row.navName}.navmesh"))));
        Home = Maps.Values.Where(static map => map.IsOutdoor).MinBy(static map => map.Row.id)
            ?? throw new InvalidDataException("it has no outdoor map");
        Careers = Table<CharactorBaseInfoECont_Assemble>().charactorBaseInfoEContList.ToDictionary(static row => row.id);
        Features = [.. Table<FuncEContCS_Assemble>().funcEContCSList.Select(static row => (int)row.id)];
        Monsters = Table<MonsterEContCS_Assemble>().monsterEContCSList.ToDictionary(static row => row.id);
        Models = Table<ModelInfoECont_Assemble>().modelInfoEContList.ToDictionary(static row => row.id);
        Skills = Table<SkillSumEContCS_Assemble>().skillSumEContCSList.ToDictionary(static row => row.id);
        SkillEffects = Table<SkillEffectEContCS_Assemble>().skillEffectEContCSList.ToDictionary(static row => row.id);
    }

    public IReadOnlyDictionary<int, MapData> Maps { get; }

    /// <summary>Where new roles start and dungeons lead back to: the outdoor map with the lowest id.</summary>
    public MapData Home { get; }

    public IReadOnlyDictionary<uint, CharactorBaseInfoECont> Careers { get; }

    public IReadOnlyList<int> Features { get; }

    public IReadOnlyDictionary<uint, MonsterEContCS> Monsters { get; }

    /// <summary>Sizes and speeds, by a monster's "model".</summary>
    public IReadOnlyDictionary<uint, ModelInfoECont> Models { get; }

    public IReadOnlyDictionary<uint, SkillSumEContCS> Skills { get; }

    public IReadOnlyDictionary<uint, SkillEffectEContCS> SkillEffects { get; }

    /// <exception cref="IOException">The file is missing or damaged.</exception>
    public static WorldFile Read(string path)
    {
        try
        {
            using var archive = ZipFile.OpenRead(path);
            return new WorldFile(archive.Entries.ToDictionary(static entry => entry.FullName, Extract));
        }
        catch (Exception e) when (e is InvalidDataException or JsonException or BrokenMessageException or ArgumentException)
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

    T Table<T>() where T : Message, new() =>
        MessageCodec.Decode<T>(Entry($"exlfile/{typeof(T).Name[..^TableSuffix.Length].ToLowerInvariant()}.bytes"));

    byte[] Entry(string name) => entries.GetValueOrDefault(name) ?? throw new InvalidDataException($"it has no '{name}'");
}
