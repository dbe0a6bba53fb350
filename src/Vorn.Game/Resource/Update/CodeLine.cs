namespace Vorn.Core;

/// <summary>The second line of a file list: six 2-character fields that describe how the version's files are stored.</summary>
static class CodeLine
{
    const int Length = 12;

    /// <summary>Returns null if the line has the wrong length.</summary>
    public static string? VersionKey(string? line) => line?.Length == Length ? line[10..] : null;

    /// <summary>The field that selects the file source order.</summary>
    public static string Order(string line) => Field(line, 3);

    /// <summary>Applies the line's settings to all loaders and enables hashed file names.</summary>
    public static void Apply(string line)
    {
        AES.EncodeCode = Field(line, 2) switch
        {
            "00" => EncodeCodeType.LuaExcel,
            "01" => EncodeCodeType.AllRes,
            _ => EncodeCodeType.None,
        };
        AES.NeedAES = AES.EncodeCode != EncodeCodeType.None;
        if (Order(line) == "00") LoadResPolicy.SetPolicy(LoadResPolicy.DownloadedInstalled);
        if (Order(line) == "01") LoadResPolicy.SetPolicy(LoadResPolicy.DownloadedInstalledWeb);
        AES.NewVersionKey = VersionKey(line) ?? AES.NewVersionKey;
        Md5.NeedMD5 = true;
    }

    static string Field(string line, int index) => line.Length >= 2 * (index + 1) ? line.Substring(2 * index, 2) : "";
}
