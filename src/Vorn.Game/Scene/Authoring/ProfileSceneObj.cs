using Vorn.Engine;

namespace Vorn.Scene;

/// <summary>Exposes an object's record in a scene inspector. The client neither creates nor reads it.</summary>
public sealed class ProfileSceneObj : Component
{
    [Saved] public int NodeID { get; set; }

    [Saved] public int ImportLevel { get; set; }

    [Saved] public string? PrefabName { get; set; }

    [Saved] public OCNodeObj? objData { get; set; }
}
