namespace Vorn.Core;

/// <summary>The second line of a file list: six pairs of characters that say how the version's files are stored.</summary>
static class CodeLine
{
    const int Length = 12;

    /// <summary>None when the line hasn't got its right length.</summary>
    public static string? VersionKey(string? line) => line?.Length == Length ? line[10..] : null;

    /// <summary>The source order's pair.</summary>
    public static string Order(string line) => Pair(line, 3);

    /// <summary>Has all loaders go by the line. Files have hashed names from then on.</summary>
    public static void Apply(string line)
    {
        AES.EncodeCode = Pair(line, 2) switch
        {
            "00" => EncodeCodeType.LuaExcel,
            "01" => EncodeCodeType.AllRes,
            _ => EncodeCodeType.None,
        };
        AES.NeedAES = AES.EncodeCode != EncodeCodeType.None;
        if (Order(line) == "00") LoadResPolicy.SetPolicy(5);
        if (Order(line) == "01") LoadResPolicy.SetPolicy(0);
        AES.NewVersionKey = VersionKey(line) ?? AES.NewVersionKey;
        Md5.NeedMD5 = true;
    }

    static string Pair(string line, int place) => line.Length >= 2 * (place + 1) ? line.Substring(2 * place, 2) : "";
}
