using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vorn.Server;

// The nodes of a map that the server acts on, read from the same JSON as the client's node data. Angles are in degrees.

/// <summary>A born point, or a position that tasks and patrols refer to.</summary>
sealed record MapPoint(int Id, Vector3 Position, float FaceAngle);

sealed record Portal(
    int Id, Vector3 Position, float Radius,
    [property: JsonPropertyName("toCopyID")] int MapId,
    [property: JsonPropertyName("toBornPointID")] int BornPointId);

sealed record Npc(
    int Id, Vector3 Position,
    [property: JsonPropertyName("npcTypeID")] int TypeId,
    [property: JsonPropertyName("npcFaceAngle")] float FaceAngle)
{
    const float TalkDistance = 1.5f;

    /// <summary>Where a visitor stands to face the NPC.</summary>
    public MapPoint MeetingPoint => new(Id, Position + (Vectors.FromYaw(FaceAngle) * TalkDistance), FaceAngle + 180);
}

/// <summary>A circle that is kept populated with <paramref name="Count"/> monsters.</summary>
sealed record Spawn(
    int Id, Vector3 Position, float Radius, int Count,
    [property: JsonPropertyName("monsterTypeID")] uint MonsterId,
    [property: JsonPropertyName("monsterFaceAngle")] float FaceAngle);

sealed record HerbNode(int Id, Vector3 Position, int Type);

/// <summary>A rectangle without fights, turned about its centre. The corners hold x and z.</summary>
sealed record SafeArea(float[] MinVector, float[] MaxVector, float Angle)
{
    public bool Contains(Vector3 point)
    {
        var (min, max) = (new Vector3(MinVector[0], 0, MinVector[1]), new Vector3(MaxVector[0], 0, MaxVector[1]));
        var (way, half) = (point - ((min + max) / 2), (max - min) / 2);
        return MathF.Abs(Vector3.Dot(way, Vectors.FromYaw(Angle + 90))) <= half.X &&
            MathF.Abs(Vector3.Dot(way, Vectors.FromYaw(Angle))) <= half.Z;
    }
}

/// <summary>A trap: a rectangle along the axes, or a circle.</summary>
sealed record SnareNode(
    int Id, int SnareId, Vector3 Position, float Radius, int SnareType, Vector3 PosBottomLeft, Vector3 PosTopRight)
{
    const int RectangleType = 2;

    public bool Contains(Vector3 point) => SnareType == RectangleType
        ? point.X >= PosBottomLeft.X && point.X <= PosTopRight.X && point.Z >= PosBottomLeft.Z && point.Z <= PosTopRight.Z
        : point.DistanceTo(Position) <= Radius;
}

/// <summary>While its node is active, a wall keeps players on its front side. <paramref name="Dir"/> holds x and z.</summary>
sealed record Wall(int Id, Vector3 Position, float[] Dir, float Width)
{
    /// <summary>Whether the straight line between the positions leads through the wall from its front.</summary>
    public bool Blocks(Vector3 from, Vector3 to)
    {
        var front = new Vector3(Dir[0], 0, Dir[1]);
        var (before, after) = (Vector3.Dot(from - Position, front), Vector3.Dot(to - Position, front));
        return before >= 0 && after < 0 && Vector3.Lerp(from, to, before / (before - after)).DistanceTo(Position) <= Width / 2;
    }
}

/// <summary>An array is empty if the map has no such node.</summary>
sealed class MapNodes
{
    static readonly JsonSerializerOptions Options = new()
    {
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        RespectRequiredConstructorParameters = true,
        Converters = { new PositionConverter() },
    };

    [JsonPropertyName("playerBornVOArray")] public MapPoint[] BornPoints { get => field ?? []; init; }

    [JsonPropertyName("virtualPointArray")] public MapPoint[] Points { get => field ?? []; init; }

    [JsonPropertyName("transferOutVOArray")] public Portal[] Portals { get => field ?? []; init; }

    [JsonPropertyName("npcBornArray")] public Npc[] Npcs { get => field ?? []; init; }

    [JsonPropertyName("npcMonsVOArray")] public Spawn[] Spawns { get => field ?? []; init; }

    [JsonPropertyName("collectVOArray")] public HerbNode[] Herbs { get => field ?? []; init; }

    [JsonPropertyName("safeAreaVOArray")] public SafeArea[] SafeAreas { get => field ?? []; init; }

    [JsonPropertyName("snareVOArray")] public SnareNode[] Snares { get => field ?? []; init; }

    [JsonPropertyName("blockWallArray")] public Wall[] Walls { get => field ?? []; init; }

    public bool IsSafe(Vector3 position) => Array.Exists(SafeAreas, area => area.Contains(position));

    /// <summary>The packer has checked that the born points that portals name exist.</summary>
    public MapPoint BornPoint(int id) => BornPoints.First(point => point.Id == id);

    /// <summary>Returns where a teleport to the node ends; null if the map has no such node.</summary>
    public MapPoint? FindDestination(int id) => BornPoints.Concat(Points)
        .Concat(Npcs.Select(static npc => npc.MeetingPoint))
        .Concat(Spawns.Select(static spawn => new MapPoint(spawn.Id, spawn.Position, 0)))
        .Concat(Portals.Select(static portal => new MapPoint(portal.Id, portal.Position, 0)))
        .FirstOrDefault(point => point.Id == id);

    /// <exception cref="JsonException">The data is damaged.</exception>
    public static MapNodes Read(byte[] json) => JsonSerializer.Deserialize<MapNodes>(json, Options) ?? throw new JsonException();

    sealed class PositionConverter : JsonConverter<Vector3>
    {
        public override Vector3 Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
            JsonSerializer.Deserialize<float[]>(ref reader, options) is [var x, var y, var z]
                ? new Vector3(x, y, z)
                : throw new JsonException("Expected a position.");

        public override void Write(Utf8JsonWriter writer, Vector3 value, JsonSerializerOptions options) =>
            throw new NotSupportedException();
    }
}
