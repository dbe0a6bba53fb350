using CusProtobuf;

namespace Vorn.Core;

/// <summary>The career table's values for a record whose type id is a career.</summary>
static class Career
{
    public static uint EntityOf(ActorData data) => ActorTable.GetBaseInfoUIntByID(data.TypeID, "entityID", data.sex);

    public static float RushSpeedOf(ActorData data) => ActorTable.GetBaseInfoUIntByID(data.TypeID, "autospeed", data.sex) / 100f;

    public static ModelInfoECont? ModelOf(ActorData data) => ActorTable.GetModelInfoByTypeID(data.TypeID, data.sex);
}
