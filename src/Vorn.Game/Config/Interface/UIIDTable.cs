namespace Vorn.Core;

/// <summary>Image and sound names by id, and the list of resident (never unloaded) panels. Stored in Lua.</summary>
public static class UIIDTable
{
    const uint ResidentTableId = 5, VolumeTableId = 34;
    const string ImageField = "img_cn_a", AudioField = "audio_cn_a";

    static readonly LuaConfigTable images = new(4), sounds = new(6);

    static Cache Data => Shared.Of<Cache>();

    public static string GetImgIDStringByID(int id, string fieldName) => images.Text(id, fieldName);

    /// <summary>The atlas and sprite name, or "".</summary>
    public static string GetImagePathByID(int id) => GetImgIDStringByID(id, ImageField);

    public static string GetAudioByID(int id, string fieldName) => sounds.Text(id, fieldName);

    public static string GetAudioNameByID(int id) => GetAudioByID(id, AudioField);

    /// <summary>Fetches the names of all resident panels from Lua.</summary>
    public static void GetResidentUIListData()
    {
        TableManager.Instance.GetExlListData(ResidentTableId, 0);
        Data.residentUIDataLoaded = true;
    }

    public static bool isResidentUI(string name)
    {
        if (!Data.residentUIDataLoaded) GetResidentUIListData();
        return TableManager.Instance.GetTableDic_string()?.GetValueOrDefault(ResidentTableId)?.Values
            .Any(row => row.ContainsValue(name)) == true;
    }

    /// <summary>A sound's maximum volume, from 0 to 1. The first result is cached for the whole run.</summary>
    public static float GetAudioVolumeByName(string name)
    {
        if (Data.audioVolumeDic.TryGetValue(name, out var cached)) return cached;
        var row = Shared.Of<ScriptTables>().RowWhere(VolumeTableId, [AudioField], [name]);
        return Data.audioVolumeDic[name] = row is [var volume, ..] ? volume.floatValue : 1;
    }

    sealed class Cache
    {
        public bool residentUIDataLoaded;
        public readonly Dictionary<string, float> audioVolumeDic = [];
    }
}
