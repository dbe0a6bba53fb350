using CusProtobuf;

namespace Vorn.Core;

/// <summary>Players who invade the land of others, and those who plunder it.</summary>
public static class IntrutionTable // sic
{
    public const string loadingInfoPath = "intrusionplunderecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (loadingInfoPath, BaseInfoLoaded));

    public static IntrusionPlunderECont? GetConfig(uint id) => Own.list?.Find(row => row.id == id);

    /// <summary>The picture beside a player's name.</summary>
    /// <param name="state">1 or 2; others have none.</param>
    public static string? GetIcon(int state) =>
        state is 1 or 2 && GetConfig((uint)state) is { } row ? UIIDTable.GetImagePathByID((int)row.icon) : null;

    static void BaseInfoLoaded(string name, object? data) => Own.Take<IntrusionPlunderECont_Assemble>(name, data,
        static table => Own.list = table.intrusionPlunderEContList);

    sealed class Rows : TableRows
    {
        public List<IntrusionPlunderECont>? list;
    }
}
