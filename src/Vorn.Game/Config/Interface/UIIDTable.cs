namespace Vorn.Core;

/// <summary>Pictures and sounds by their numbers, and which panels stay loaded. The scripts keep all of it.</summary>
public static class UIIDTable
{
    const uint Residents = 5, Volumes = 34;
    const string ImageField = "img_cn_a", AudioField = "audio_cn_a";

    static readonly HeldTable images = new(4), sounds = new(6);

    static Memory Own => Shared.Of<Memory>();

    public static string GetImgIDStringByID(int id, string fieldName) => images.Text(id, fieldName);

    /// <summary>The atlas and the sprite in it, or "".</summary>
    public static string GetImagePathByID(int id) => GetImgIDStringByID(id, ImageField);

    public static string GetAudioByID(int id, string fieldName) => sounds.Text(id, fieldName);

    public static string GetAudioNameByID(int id) => GetAudioByID(id, AudioField);

    /// <summary>Fetches the names of all panels that stay loaded.</summary>
    public static void GetResidentUIListData()
    {
        TableManager.Instance.GetExlListData(Residents, 0);
        Own.residentUIDataLoaded = true;
    }

    public static bool isResidentUI(string name)
    {
        if (!Own.residentUIDataLoaded) GetResidentUIListData();
        return TableManager.Instance.GetTableDic_string()?.GetValueOrDefault(Residents)?.Values
            .Any(row => row.ContainsValue(name)) == true;
    }

    /// <summary>How loud a sound may be at most, from 0 to 1. The first answer counts for the whole run.</summary>
    public static float GetAudioVolumeByName(string name)
    {
        if (Own.audioVolumDic.TryGetValue(name, out var known)) return known;
        var row = Shared.Of<ScriptTables>().RowWhere(Volumes, [AudioField], [name]);
        return Own.audioVolumDic[name] = row is [var volume, ..] ? volume.floatValue : 1;
    }

    sealed class Memory
    {
        public bool residentUIDataLoaded;
        public readonly Dictionary<string, float> audioVolumDic = [];
    }
}
