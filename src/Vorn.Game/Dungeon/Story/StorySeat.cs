using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Seats a wedding partner on the ride bone of its slot, which <see cref="StoryManager"/> keeps for all nodes.</summary>
sealed class StorySeat
{
    const string riderBoneName1 = "ride", riderBoneName2 = "ride_2", SpineBone = "Bip001_Spine1";

    Transform? parentTrans;

    static StoryManager Stories => StoryManager.Instance;

    /// <param name="slot">0 or 1; the actors of other nodes have no seat.</param>
    public void Update(Actor actor, int slot)
    {
        if (slot is not (0 or 1) || !actor.InnerGO.Exists()) return;
        var model = actor.InnerGO.Transform;
        var ride = slot == 0
            ? Stories.RideTransform1 = KeepOrFind(Stories.RideTransform1, model, riderBoneName1)
            : Stories.RideTransform2 = KeepOrFind(Stories.RideTransform2, model, riderBoneName2);
        parentTrans = KeepOrFind(parentTrans, model, SpineBone);
        if (ride == null || parentTrans == null) return;
        var axes = Matrix4x4.CreateScale(parentTrans.LocalScale) * Matrix4x4.CreateFromQuaternion(ride.Rotation);
        actor.Pos = ride.Position;
        actor.Rotation = FormatChangeTool.QuaternionFromMatrix(axes);
    }

    /// <summary>Forgets the seats of both partners.</summary>
    public void Clear()
    {
        parentTrans = null;
        Stories.RideTransform1 = null;
        Stories.RideTransform2 = null;
    }

    static Transform? KeepOrFind(Transform? known, Transform model, string bone) =>
        known != null && known.Object.Exists() ? known : model.FindDeep(bone);
}
