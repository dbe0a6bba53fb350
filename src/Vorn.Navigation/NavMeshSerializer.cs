namespace Vorn.Navigation;

/// <summary>
/// The stored form of a tiled navigation mesh. As a file, little-endian: "VNAV", <see cref="Param"/>, then for each tile slot
/// a byte that is 1 if a tile follows.
/// </summary>
public sealed class NavMeshSerializer
{
    const int FileMagic = 'V' | ('N' << 8) | ('A' << 16) | ('V' << 24);

    public NavMeshParams Param;

    /// <summary>One element per tile slot; null for an empty slot.</summary>
    public NavMeshBuilder?[] NavMeshBuilders = [];

    public NavMeshSerializer() { }

    public NavMeshSerializer(NavMesh mesh) => Decompose(mesh);

    /// <exception cref="InvalidDataException">The data is damaged.</exception>
    public static NavMeshSerializer Read(ReadOnlySpan<byte> data)
    {
        var reader = new StructReader(data);
        if (reader.Read<int>() != FileMagic) throw new InvalidDataException("it is not a navigation mesh");
        var parameters = reader.Read<NavMeshParams>();
        MeshValidator.Check(parameters);
        var tiles = new NavMeshBuilder?[parameters.MaxTiles];
        for (var slot = 0; slot < tiles.Length; slot++)
        {
            if (reader.Read<byte>() == 0) continue;
            var tile = tiles[slot] = NavMeshBuilder.Read(ref reader);
            if (MeshValidator.FindDefect(tile, parameters) is not { } defect) continue;
            throw new InvalidDataException($"navigation tile {slot} has invalid {defect}");
        }
        return new NavMeshSerializer { Param = parameters, NavMeshBuilders = tiles };
    }

    public byte[] ToArray()
    {
        var writer = new StructWriter();
        writer.Write(FileMagic);
        writer.Write(Param);
        for (var slot = 0; slot < Param.MaxTiles; slot++)
        {
            var tile = NavMeshBuilders.ElementAtOrDefault(slot);
            writer.Write(tile != null);
            tile?.Write(writer);
        }
        return writer.ToArray();
    }

    public void Decompose(NavMesh mesh)
    {
        Param = mesh.Params;
        NavMeshBuilders = [.. Enumerable.Range(0, Param.MaxTiles).Select(mesh.GetTile)];
    }

    /// <summary>Builds a new mesh, which the caller disposes. Tiles that the mesh refuses are left out.</summary>
    /// <exception cref="InvalidDataException"><see cref="Param"/> is invalid.</exception>
    public NavMesh Reconstitute()
    {
        var mesh = new NavMesh(Param);
        foreach (var tile in NavMeshBuilders.OfType<NavMeshBuilder>()) mesh.AddTile(tile);
        return mesh;
    }
}
