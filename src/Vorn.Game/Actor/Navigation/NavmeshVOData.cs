using Vorn.Engine;
using Vorn.Navigation;

namespace Vorn.Core;

/// <summary>A scene's navigation mesh, stored as "scene/nav/" + the map row's navName.</summary>
public sealed class NavmeshVOData : Asset
{
    public NavMeshSerializer serializer = new();

    internal static NavmeshVOData Read(AssetInput input) => new() { serializer = NavMeshSerializer.Read(input.Read()) };
}
