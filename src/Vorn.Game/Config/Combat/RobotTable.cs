using CusProtobuf;

namespace Vorn.Core;

/// <summary>Fights against robots, which this machine works out: their skills, and how much damage these do.</summary>
public static class RobotTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, ("robpropertyecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Own.Take<RobPropertyECont_Assemble>(name, oj,
        static table => Own.robPropertyList = table.robPropertyEContList);

    /// <summary>The skill effects that a career's robots use.</summary>
    public static List<int>? GetSkillsByCareer(int career) =>
        Own.robPropertyList?.Where(row => row.career == career).Select(static row => (int)row.skillEffect).ToList();

    public static RobPropertyECont? GetRobPropertyByEffectID(uint id) => Own.robPropertyList?.Find(row => row.skillEffect == id);

    sealed class Rows : TableRows
    {
        public List<RobPropertyECont>? robPropertyList;
    }
}
