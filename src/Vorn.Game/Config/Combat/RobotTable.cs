using CusProtobuf;

namespace Vorn.Core;

/// <summary>Skills and damage of robot opponents. These fights are simulated on the client.</summary>
public static class RobotTable
{
    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, ("robpropertyecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Data.Store<RobPropertyECont_Assemble>(name, oj,
        static table => Data.robPropertyList = table.robPropertyEContList);

    /// <summary>The skill effects that a career's robots use.</summary>
    public static List<int>? GetSkillsByCareer(int career) =>
        Data.robPropertyList?.Where(row => row.career == career).Select(static row => (int)row.skillEffect).ToList();

    public static RobPropertyECont? GetRobPropertyByEffectID(uint id) => Data.robPropertyList?.Find(row => row.skillEffect == id);

    sealed class Rows : TableRows
    {
        public List<RobPropertyECont>? robPropertyList;
    }
}
