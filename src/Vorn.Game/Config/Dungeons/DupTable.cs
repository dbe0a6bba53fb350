using CusProtobuf;

namespace Vorn.Core;

/// <summary>The type of a dungeon, which decides the rules on its maps.</summary>
public enum EdupTypeECont
{
    Outdoor = 1,
    Single,

    /// <summary>The tutorial dungeon.</summary>
    Guide,
    Robot,
    SinglePvp,
    CamStatic,
}

/// <summary>Dungeons ("dups"; every map counts as one) and their weather.</summary>
public static class DupTable
{
    public const string dupBaseInfoPath = "dupconfigecontcs", DUP_WEATHER_ECONT_NAME = "dupweatherecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) =>
        Data.Load(finish, (dupBaseInfoPath, BaseInfoLoaded), (DUP_WEATHER_ECONT_NAME, WeatherEcontLoaded));

    public static DupConfigEContCS? GetDupConfigByID(int id) => Data.dupBaseInfoDict.Find(id);

    /// <summary>The tutorial dungeon, where new players start.</summary>
    public static DupConfigEContCS? GetNewUserDupConfig() =>
        Data.dupBaseInfoDict?.Values.FirstOrDefault(static row => row.dupType == (uint)EdupTypeECont.Guide);

    /// <summary>Degrees; 0 leaves the cameras unchanged.</summary>
    public static float GetFieldOfView(int id) => GetDupConfigByID(id)?.fieldOfView ?? 0;

    public static DupWeatherECont? GetDupWeatherByID(int id) => Data.dupWeatherList?.Find(row => row.id == id);

    static void BaseInfoLoaded(string name, object? content) => Data.Store<DupConfigEContCS_Assemble>(name, content,
        static table => Data.dupBaseInfoDict = table.dupConfigEContCSList.LastById(static row => (int)row.id));

    static void WeatherEcontLoaded(string name, object? content) => Data.Store<DupWeatherECont_Assemble>(name, content,
        static table => Data.dupWeatherList = table.dupWeatherEContList);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<int, DupConfigEContCS>? dupBaseInfoDict;
        public List<DupWeatherECont>? dupWeatherList;
    }
}
