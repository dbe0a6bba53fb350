/*
 * Looks up the model names for the item ids of head, body and weapon and either stores them in an
 * actor's record or returns them. Apply takes a look from the server; Dress fills a pooled look
 * from a belongings row and passes it through Apply, so both end in the same messages. Describe
 * reads the same row but leaves the record unchanged.
 */
using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>Turns the item ids of a look, from the server or from the belongings table, into model names.</summary>
static class ActorLook
{
    public static void Apply(ActorData data, PAvatar? avatar, bool force)
    {
        if (avatar is null) return;
        // All three comparisons are made before any id is stored, because the flags are needed
        // again for the shared message below.
        var head = force || avatar.head != data.headID;
        var body = force || avatar.cloth != data.bodyID;
        var weapon = force || avatar.mainHand != data.mainHandID;
        if (head)
        {
            data.headID = avatar.head;
            data.headName = HeadModel(data, avatar.head);
        }
        if (body)
        {
            data.bodyID = avatar.cloth;
            data.bodyName = BodyModel(data, avatar.cloth);
        }
        if (weapon)
        {
            data.mainHandID = avatar.mainHand;
            var (mainHand, offHand) = WeaponModels(avatar.mainHand);
            data.mainHandName = mainHand;
            data.offHandName = offHand;
        }
        // Handlers run inside Store, so head, body and weapon are stored before this point.
        if (force || avatar.footmark != data.footPrintID)
        {
            data.Store(out data.footPrintID, avatar.footmark, ENotificationInfo.FootPrintStateChange);
        }
        // One message covers all three parts: a new head and a new weapon together post it once.
        if ((head || body || weapon) && !IsDisguised(data)) data.Post(ENotificationInfo.HeadOrBodyOrWeaponStateChange);
        // The setter compares for itself, so force has no effect on the wing.
        data.wingID = avatar.wing;
    }

    public static void Dress(ActorData data, uint belongings)
    {
        if (BelongingTable.GetBelongsByID(belongings) is not { } row) return;
        data.gotWeapons = true;
        // A row without a mount column leaves the current mount as it is.
        if (row.rideIdSpecified) data.MountID = (int)row.rideId;
        var look = (PAvatar)ClassLibrary.TryGetInstance(PAvatar.Type);
        look.cloth = (int)row.bodyId;
        look.head = (int)row.headId;
        look.mainHand = (int)row.mainhandId;
        look.wing = (int)row.wingId;
        Apply(data, look, force: false);
        // Apply has copied the ids by now; the look goes back to the pool and must not be used
        // afterwards.
        PAvatarDealer.OnRecycle(look);
    }

    public static ConfigAvatar Describe(ActorData data, uint belongings, bool isCostume)
    {
        if (BelongingTable.GetBelongsByID(belongings) is not { } row) return new ConfigAvatar();
        var look = new ConfigAvatar
        {
            bodyId = (int)row.bodyId,
            headId = (int)row.headId,
            mainhandId = (int)row.mainhandId,
            wingId = (int)row.wingId,
            mountId = isCostume ? 0 : (int)row.rideId,
        };
        // An absent column leaves its name null and logs no warning.
        if (row.bodyIdSpecified) look.bodyName = BodyModel(data, look.bodyId);
        if (row.headIdSpecified) look.headName = HeadModel(data, look.headId);
        if (row.mainhandIdSpecified)
        {
            var (mainHand, offHand) = WeaponModels(look.mainhandId);
            look.mainHandName = mainHand;
            look.offHandName = offHand;
        }
        return look;
    }

    /// <summary>
    /// A morph or costume covers the clothes. The two settings describe the local player only, so they must not hold back other
    /// actors' changes.
    /// </summary>
    static bool IsDisguised(ActorData data) =>
        (GameSetting.GetMorphState() != 0 || GameSetting.GetCrossDessState() != 0) && data.IsPlayer;

    static string? HeadModel(ActorData data, int item) => PartModel(data, item, "的不存在HeadID");

    static string? BodyModel(ActorData data, int item) => PartModel(data, item, "的不存在ClothID");

    static (string? Main, string? Off) WeaponModels(int item) => (ItemTable.GetModel(item), ItemTable.GetModel2(item));

    static string? PartModel(ActorData data, int item, string warning)
    {
        // An empty model name counts as missing, as null does.
        if (ItemTable.GetModel(item) is { Length: > 0 } model) return model;
        CustomDebug.LogWarning($"{data.GUID}{warning}{item}");
        return null;
    }
}
