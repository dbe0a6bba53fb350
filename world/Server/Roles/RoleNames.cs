using CusProtobuf;

namespace Vorn.Server;

/// <summary>Validates role names and suggests random ones.</summary>
static class RoleNames
{
    const int MaxLength = 12;

    static readonly string[] familyNames =
    [
        "慕容", "上官", "司马", "欧阳", "诸葛", "南宫", "东方", "皇甫", "尉迟", "公孙", "令狐", "独孤",
        "云", "叶", "萧", "楚", "白", "林", "秦", "沈", "顾", "陆", "苏", "江",
    ];

    static readonly string[] maleNames =
    [
        "长风", "破军", "惊云", "天行", "无尘", "凌霄", "沧海", "逐日", "听雨", "问剑", "寒山", "星河", "远山", "承影", "墨", "渊",
    ];

    static readonly string[] femaleNames =
    [
        "清歌", "如雪", "若兰", "晚晴", "素月", "霓裳", "紫烟", "初夏", "采薇", "灵犀", "凝霜", "飞燕", "流萤", "千寻", "瑶", "音",
    ];

    // English names are compounds, because a name can't contain a space. Two parts are at most MaxLength letters.
    static readonly string[] englishStarts =
    [
        "Ash", "Autumn", "Cloud", "Crane", "Dawn", "Dusk", "Ember", "Frost", "Ink", "Iron", "Jade", "Lotus",
        "Mist", "Moon", "Pine", "Rain", "Raven", "Reed", "River", "Silver", "Snow", "Star", "Storm", "Willow",
    ];

    static readonly string[] englishMaleEndings =
        ["blade", "brand", "fang", "hawk", "heart", "ridge", "rider", "spear", "stone", "strike", "walker", "wolf"];

    static readonly string[] englishFemaleEndings =
        ["bloom", "brook", "dancer", "fern", "gleam", "lark", "leaf", "petal", "song", "veil", "weaver", "wing"];

    public static EProtoErrorCode Check(string name)
    {
        if (name.EnumerateRunes().Count() > MaxLength) return EProtoErrorCode.NickLenUpLimit;
        return name != "" && name.All(IsAllowed) ? EProtoErrorCode.Success : EProtoErrorCode.NickIllegal;
    }

    /// <summary>Returns whether a reader would take one name for the other.</summary>
    public static bool LookAlike(string a, string b) =>
        Names.Same(a, b) || (a.Length == b.Length && Shape(a) == Shape(b));

    /// <param name="sex">1 for male, 2 for female, anything else for either.</param>
    public static string Suggest(Random random, int sex, Language language, Func<string, bool> isTaken)
    {
        var (starts, male, female) = language == Language.English
            ? (englishStarts, englishMaleEndings, englishFemaleEndings)
            : (familyNames, maleNames, femaleNames);
        string[] endings = sex switch { 1 => male, 2 => female, _ => [.. male, .. female] };
        var name = Pick();
        // After ten collisions, append a number so that a free name is found.
        for (var tries = 0; isTaken(name); tries++) name = tries < 10 ? Pick() : WithNumber(Pick());
        return name;

        string Pick() => random.GetItems(starts, 1)[0] + random.GetItems(endings, 1)[0];

        string WithNumber(string stem) => stem[..Math.Min(stem.Length, MaxLength - 4)] + random.Next(100, 10_000);
    }

    /// <summary>Replaces the letters and digits that many fonts draw alike.</summary>
    static string Shape(string name) => name.Replace('l', 'I').Replace('1', 'I').Replace('0', 'O');

    /// <summary>
    /// True for Han characters, and for Latin letters and digits. Others may be invisible, or look like one of these.
    /// </summary>
    static bool IsAllowed(char character) =>
        char.IsAsciiLetterOrDigit(character) || character is (>= '\u3400' and <= '\u4DBF') or (>= '\u4E00' and <= '\u9FFF');
}
