using CusProtobuf;

namespace Vorn.Core;

/// <summary>Devices whose camera notch covers a part of the screen.</summary>
public static class ScreenOffsetTable
{
    public const string screenOffsetPath = "screenoffsetecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (screenOffsetPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj)
    {
        var isLoaded = Data.Store<ScreenOffsetECont_Assemble>(name, oj,
            static table => Data.screenOffsetList = table.screenOffsetEContList);
        if (isLoaded) CheckScreenOffset();
    }

    /// <summary>The first row whose model text is a substring of the device's model name.</summary>
    public static ScreenOffsetECont? GetScreenOffsetByModel(string model) =>
        Data.screenOffsetList?.Find(row => model.Contains(row.model ?? "", StringComparison.OrdinalIgnoreCase));

    /// <summary>Insets the UI by this device's notch height, if the table lists one.</summary>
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
