using System.Globalization;
using System.Numerics;
using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Creates and destroys the companions of one owner. Every switch first destroys the companion of its kind, with any model that
/// is still loading, so the last switch always holds.
/// </summary>
sealed class ActorCompanions(Actor owner)
{
    /// <summary>How far from its owner a walking companion appears, in metres.</summary>
    const float SpawnDistance = 2;

    /// <summary>The skill whose dragon is out; 0 for none.</summary>
    int curDragonSkillID;

    /// <summary>From the owner to its dragon, in world space.</summary>
    Vector3 dragonOffset;

    static ActorManager Registry => ActorManager.Instance;

    ActorData Data => owner.ActData;

    /// <summary>Behind the follower, if any: they would otherwise stand inside each other until the owner moves.</summary>
    Vector3 EscortSpot => SpawnPoint(owner.follower == null ? SpawnDistance : 2 * SpawnDistance);

    public void SwitchFollower(bool isActive)
    {
        if (!MakeRoom(ref owner.follower, isActive)) return;
        var halo = new PFighterProp { followerHalo = Data.FollowerHaloId };
        owner.follower = Registry.CreateFollower(
            ActorUIDCreator.GetFollowerID(), owner.GUID, Describe(Data.FollowerID, halo), SpawnPoint(SpawnDistance), 0);
    }

    public void SwitchBaby(bool isActive)
    {
        if (!MakeRoom(ref owner.baby, isActive)) return;
        var halo = new PFighterProp { demonKidHalo = Data.BaByHaloId };
        var pos = SpawnPoint(SpawnDistance, BabyAIMoveState.SideAngle);
        owner.baby = Registry.CreateBaby(ActorUIDCreator.GetBabyID(), owner.GUID, Describe(Data.ShowBabyId, halo), pos, 0);
    }

    public void SwitchEscort(bool isActive)
    {
        if (!MakeRoom(ref owner.escort, isActive)) return;
        owner.escort = Registry.CreateEscort(ActorUIDCreator.GetEscortID(), owner.GUID, Describe(Data.EscortID), EscortSpot, 0);
    }

    public void SwitchPet(bool isActive)
    {
        if (MakeRoom(ref owner.pet, isActive)) owner.pet = Registry.CreatePet(owner.GUID, Data.PetEntityID);
    }

    public void SwitchPet2(bool isActive)
    {
        if (MakeRoom(ref owner.pet2, isActive)) owner.pet2 = Registry.CreatePet2(owner.GUID, Data.PetEntityID2);
    }

    public void SwitchDragon(int skillID, bool isActive)
    {
        if (skillID == curDragonSkillID && owner.dragon?.ActStateControl != null)
        {
            ShowDragon();
            return;
        }
        var isWanted = MakeRoom(ref owner.dragon, isActive);
        curDragonSkillID = 0;
        if (FindDragon(skillID) is not var (entity, offset) || !isWanted) return;
        owner.dragon = Registry.CreateDragon(ActorUIDCreator.GetDragonID(), owner.GUID, entity, owner.Pos + offset, 0);
        curDragonSkillID = skillID;
        dragonOffset = offset;
    }

    public void ShowDragon()
    {
        if (owner.dragon is not { } dragon) return;
        dragon.ActStateControl?.Enabled = true;
        dragon.ShowBody(true);
        // The hidden dragon has stayed where it last attacked, which may be out of sight by now.
        dragon.Pos = owner.Pos + dragonOffset;
        CompanionAttack.QueueForDragon(dragon);
    }

    /// <summary>
    /// An escort gets its model, and with it its AI, only near the local player. Until then it is carried along, or the escort of
    /// an owner who came into view far away would stay there for ever.
    /// </summary>
    public void Update()
    {
        if (owner.escort is { IsEntityCreated: false } escort) escort.Pos = EscortSpot;
    }

    public void DestroyAll()
    {
        if (Data is { FollowerID: > 0 }) Data.FollowerID = -1;
        if (Data is { PetEntityID: > 0 }) Data.PetEntityID = -1;
        if (Data is { PetEntityID2: > 0 }) Data.PetEntityID2 = -1;
        if (Data is { EscortID: > 0 }) Data.EscortID = -1;
        if (Data is { BabyId: > 0 }) Data.BabyId = -1;
        // Resetting an id removes its companion only while a map's listener is registered.
        ReadOnlySpan<Actor?> remaining = [owner.follower, owner.pet, owner.pet2, owner.escort, owner.baby, owner.dragon];
        foreach (var companion in remaining) Registry.DestroyActor(companion);
        owner.follower = owner.pet = owner.pet2 = owner.escort = owner.baby = owner.dragon = null;
        curDragonSkillID = 0;
    }

    static PActorPropSet Describe(int typeID, PFighterProp? fighter = null)
    {
        var props = ActorInfoCreator.OfType(typeID);
        props.fighterProp = fighter;
        return props;
    }

    static (uint Entity, Vector3 Offset)? FindDragon(int skillID)
    {
        if (SkillTable.GetSkillSumByID(skillID) is not { } skill)
        {
            CustomDebug.LogError($"神龙技能获取错误！技能ID：{skillID}");
            return null;
        }
        var row = (int)skill.legendDragonSkill;
        if (DragonTable.GetDragonEContUIntByID(row, "entity") is not 0 and var entity) return (entity, ReadDragonOffset(row));
        CustomDebug.LogError($"神龙技能释放错误！技能ID：{row}");
        return null;
    }

    static Vector3 ReadDragonOffset(int row)
    {
        var text = DragonTable.GetDragonEContStringByID(row, "datumMarkOffset");
        if (text.Split(',') is not [var x, var y, var z, ..]) return Vector3.Zero;
        var offset = new Vector3(Parse(x), Parse(y), Parse(z));
        if (float.IsFinite(offset.Length())) return offset;
        CustomDebug.LogWarning($"The offset '{text}' in row {row} of the dragon table is not three numbers.");
        return Vector3.Zero;

        static float Parse(string part) => float.TryParse(part, CultureInfo.InvariantCulture, out var value) ? value : float.NaN;
    }

    /// <summary>Destroys the linked companion, and returns whether a new one should replace it.</summary>
    bool MakeRoom(ref Actor? link, bool isActive)
    {
        Registry.DestroyActor(link);
        link = null;
        return isActive && !owner.IsHideModel;
    }

    /// <summary>Returns the ground behind the owner or, if there is none, a point beside the owner.</summary>
    Vector3 SpawnPoint(float distance, float fallbackAngle = 0)
    {
        var ground = NavmeshManager.Instance.RayCastHitNavmesh(owner.Pos - (owner.Facing * distance));
        return ground.Near(Vector3.Zero) ? owner.Pos + (owner.SideAt(fallbackAngle) * distance) : ground;
    }
}
