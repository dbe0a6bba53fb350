using CusProtobuf;

namespace Vorn.Core;

/// <summary>The invader and plunderer states of players in enemy territory.</summary>
public static class IntrutionTable // sic
{
    public const string loadingInfoPath = "intrusionplunderecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (loadingInfoPath, BaseInfoLoaded));

    public static IntrusionPlunderECont? GetConfig(uint id) => Data.list?.Find(row => row.id == id);

    /// <summary>The icon shown next to the player's name.</summary>
    /// <param name="state">1 or 2; other states have no icon.</param>
    public static string? GetIcon(int state) =>
        state is 1 or 2 && GetConfig((uint)state) is { } row ? UIIDTable.GetImagePathByID((int)row.icon) : null;

    static void BaseInfoLoaded(string name, object? data) => Data.Store<IntrusionPlunderECont_Assemble>(name, data,
        static table => Data.list = table.intrusionPlunderEContList);

    sealed class Rows : TableRows
    {
        public List<IntrusionPlunderECont>? list;
    }
}
