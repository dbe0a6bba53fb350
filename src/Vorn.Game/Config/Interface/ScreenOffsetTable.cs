using CusProtobuf;

namespace Vorn.Core;

/// <summary>Devices whose camera notch covers a part of the screen.</summary>
public static class ScreenOffsetTable
{
    public const string screenOffsetPath = "screenoffsetecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (screenOffsetPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj)
    {
        var isTaken = Own.Take<ScreenOffsetECont_Assemble>(name, oj,
            static table => Own.screenOffsetList = table.screenOffsetEContList);
        if (isTaken) CheckScreenOffset();
    }

    /// <summary>The first row whose text occurs in the name of the model.</summary>
    public static ScreenOffsetECont? GetScreenOffsetByModel(string model) =>
        Own.screenOffsetList?.Find(row => model.Contains(row.model ?? "", StringComparison.OrdinalIgnoreCase));

    /// <summary>Has the interface leave out what the notch of this device covers.</summary>
    public static void CheckScreenOffset()
    {
        var model = Consult.GetDeviceModelInfo();
        if (GetScreenOffsetByModel(model) is not { offset_y: > 0 } row)
        {
            CustomDebug.Log($"{model},刘海高度没有配置");
            return;
        }
        MainUpdate.Instance.RefreshScreenSetting(row.offset_y);
        CustomDebug.Log($"{model}刘海高度:{row.offset_y}");
    }

    sealed class Rows : TableRows
    {
        public List<ScreenOffsetECont>? screenOffsetList;
    }
}
