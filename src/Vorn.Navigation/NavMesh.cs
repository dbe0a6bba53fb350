using System.Runtime.InteropServices;

namespace Vorn.Navigation;

/// <summary>A Detour mesh. Its memory is released once the mesh and all queries over it are disposed.</summary>
public sealed unsafe class NavMesh : SafeHandle
{
    internal const int TileMagic = 1, TileVersion = 1;

    /// <exception cref="InvalidDataException">The parameters are invalid.</exception>
    public NavMesh(NavMeshParams parameters) : base(0, ownsHandle: true)
    {
        MeshValidator.Check(parameters);
        Params = parameters;
        handle = Native.CreateMesh(parameters);
        if (IsInvalid) throw new InsufficientMemoryException();
    }

    public NavMeshParams Params { get; }

    public override bool IsInvalid => handle == 0;

    /// <returns>False if the tile is damaged or of another version, its cell is taken, or no slot is free.</returns>
    public bool AddTile(NavMeshBuilder tile)
    {
        if (tile.Header is not { Magic: TileMagic, Version: TileVersion }) return false;
        if (MeshValidator.FindDefect(tile, Params) != null) return false;
        var data = DetourTile.Encode(tile);
        return Native.AddTile(this, data, data.Length);
    }

    /// <summary>Returns a copy of the slot's tile, or null.</summary>
    internal NavMeshBuilder? GetTile(int slot)
    {
        var data = Native.GetTile(this, slot, out var size);
        var tile = data == null ? null : DetourTile.Decode(new ReadOnlySpan<byte>(data, size));
        GC.KeepAlive(this);
        return tile;
    }

    protected override bool ReleaseHandle()
    {
        Native.FreeMesh(handle);
        return true;
    }
}
