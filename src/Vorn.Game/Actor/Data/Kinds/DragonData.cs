using System.Numerics;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>The dragon that appears for one of its owner's skills.</summary>
[ForScripts]
public sealed class DragonData : ActorData, ICompanionData
{
    public DragonData(uint uid, uint entityID)
    {
        GUID = uid;
        EntityID = entityID;
        ReadTables();
    }

    public override EActorType ActorType => EActorType.Dragon;

    public uint BelongID { get; set; }

    public Actor? BelongActor => ActorManager.Instance.GetActorByUID(BelongID);

    // Stored for the scripts.
    public string? aniName { get; set; }
    public int groupID { get; set; }
    public Vector3 offsetPos { get; set; }

    public override void SetModelInfo() => UseEntityModel(EntityID);
}
