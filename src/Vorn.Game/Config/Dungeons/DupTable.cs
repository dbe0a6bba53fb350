using CusProtobuf;

namespace Vorn.Core;

/// <summary>What a dungeon is: which rules its maps follow.</summary>
public enum EdupTypeECont
{
    Outdoor = 1,
    Single,

    /// <summary>Where new players begin.</summary>
    Guide,
    Robot,
    SinglePvp,
    CamStatic,
}

/// <summary>Dungeons, which is what all maps are called, and their weather.</summary>
public static class DupTable
{
    public const string dupBaseInfoPath = "dupconfigecontcs", DUP_WEATHER_ECONT_NAME = "dupweatherecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) =>
        Own.Load(finish, (dupBaseInfoPath, BaseInfoLoaded), (DUP_WEATHER_ECONT_NAME, WeatherEcontLoaded));

    public static DupConfigEContCS? GetDupConfigByID(int id) => Own.dupBaseInfoDict.Find(id);

    /// <summary>The dungeon in which new players begin.</summary>
    public static DupConfigEContCS? GetNewUserDupConfig() =>
        Own.dupBaseInfoDict?.Values.FirstOrDefault(static row => row.dupType == (uint)EdupTypeECont.Guide);

    /// <summary>Degrees; 0 leaves the cameras as they are.</summary>
    public static float GetFieldOfView(int id) => GetDupConfigByID(id)?.fieldOfView ?? 0;

    public static DupWeatherECont? GetDupWeatherByID(int id) => Own.dupWeatherList?.Find(row => row.id == id);

    static void BaseInfoLoaded(string name, object? content) => Own.Take<DupConfigEContCS_Assemble>(name, content,
        static table => Own.dupBaseInfoDict = table.dupConfigEContCSList.LastById(static row => (int)row.id));

    static void WeatherEcontLoaded(string name, object? content) => Own.Take<DupWeatherECont_Assemble>(name, content,
        static table => Own.dupWeatherList = table.dupWeatherEContList);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<int, DupConfigEContCS>? dupBaseInfoDict;
        public List<DupWeatherECont>? dupWeatherList;
    }
}
