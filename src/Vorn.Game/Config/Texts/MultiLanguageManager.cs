using System.Globalization;
using CusProtobuf;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Those that always exist; the table may have more.</summary>
public enum MultiLanguage
{
    simpleChinese = 1,
    traditionalChinese,
    english,
}

/// <summary>The folders that hold a language's resources.</summary>
/// <param name="suffix">What all of them end with.</param>
public sealed class DiffPath(string? suffix)
{
    public string UIPath { get; } = "ui" + suffix;
    public string AudioPath { get; } = "audio" + suffix;
    public string FxPath { get; } = "fx" + suffix;
    public string PkgPath { get; } = "pkg" + suffix;
}

/// <summary>The language that the game speaks: chosen by the player, else by the device, else by the table.</summary>
public sealed class MultiLanguageManager
{
    const int Nothing = -1;

    static readonly DiffPath plainPath = new("");

    readonly Dictionary<MultiLanguage, DiffPath> multiLanguageDiffPath = [];
    readonly Dictionary<MultiLanguage, float> fontScalingRatio = [];

    /// <summary>By file name: the languages that have a version of their own.</summary>
    readonly Dictionary<string, HashSet<MultiLanguage>> diffDic = [];

    public static MultiLanguageManager Instance => Shared.Of<MultiLanguageManager>();

    /// <summary>0 until one is chosen.</summary>
    public MultiLanguage curLanguage { get; private set; }

    /// <summary>The preference keys. Each edition of the game has its own.</summary>
    string CurLanguageString => field ??= "CurLanguage_" + NativeInterfaceHelp.GetPlatform();
    string CurLanguageShortName => field ??= "CurLanguageShortName_" + NativeInterfaceHelp.GetPlatform();

    DiffPath Folders => multiLanguageDiffPath.GetValueOrDefault(curLanguage, plainPath);

    public void Init() => NotificationManager.Instance.AddMessage(ENotificationInfo.ChangeLanguage, onChangeLanguage);

    public void Destroy() => NotificationManager.Instance.RemoveMessage(ENotificationInfo.ChangeLanguage, onChangeLanguage);

    /// <summary>Chooses the language, once the tables of languages are there.</summary>
    public void SetMultiLanguageInfo()
    {
        var isChosen = Choose();
        multiLanguageDiffPath.Clear();
        fontScalingRatio.Clear();
        foreach (var row in MultiLanguageTable.GetMultiLanguageInfoList() ?? [])
        {
            var id = (MultiLanguage)row.id;
            fontScalingRatio[id] = row.fontScale == 0 ? 1 : row.fontScale;
            multiLanguageDiffPath[id] = new DiffPath(row.depName);
            if (isChosen(row)) Take(row);
        }
        SetDiffResInfo();
    }

    public bool IsLanguageEnabled(int id) => id >= 0 && MultiLanguageTable.GetMultiLanguageInfo((uint)id) is { forbidden: not 1 };

    /// <returns>-1 when none was saved.</returns>
    public int GetPrefUsingLanguage() => App.Current.Preferences.GetInt(CurLanguageString, Nothing);

    public void SetUsingLanguage(int language) => App.Current.Preferences.SetInt(CurLanguageString, language);

    public string GetPrefUsingLanguageShortName() => App.Current.Preferences.GetString(CurLanguageShortName);

    public void SetUsingLanguageShortName(string name) => App.Current.Preferences.SetString(CurLanguageShortName, name);

    public string GetCurLanguageString() => CurLanguageString;

    public string GetCurLanguageShortName() => CurLanguageShortName;

    public string GetDependUIFolderName() => Folders.UIPath;

    public string GetDependAudioFolderName() => Folders.AudioPath;

    public string GetDependFxFolderName() => Folders.FxPath;

    public string GetDependPkgFolderName() => Folders.PkgPath;

    /// <summary>By how much texts are larger than in the table of styles.</summary>
    public float GetTextScalingRatio() => fontScalingRatio.GetValueOrDefault(curLanguage, 1);

    public bool IsChinese() => curLanguage is MultiLanguage.simpleChinese or MultiLanguage.traditionalChinese;

    /// <summary>Whether the language has its own version of a resource file. Simplified Chinese has the plain ones.</summary>
    public bool IsExistOtherLanguageVersion(string fileName) =>
        curLanguage != MultiLanguage.simpleChinese && diffDic.GetValueOrDefault(fileName)?.Contains(curLanguage) == true;

    /// <summary>The language that an edition of the game is published in.</summary>
    public string getLanguageShortName() => GetDefaultLanguageShortName();

    static string GetDefaultLanguageShortName() => NativeInterfaceHelp.GetPlatform() switch
    {
        "42" or "48" => "_en",
        "46" => "_tc",
        "49" => "_kr",
        "52" => "_vn",
        _ => "",
    };

    /// <summary>Takes up the language that was saved. If that can't be, the answer tells which row to take instead.</summary>
    Predicate<MultiLanguageECont> Choose()
    {
        var saved = GetPrefUsingLanguage();
        if (IsLanguageEnabled(saved)) curLanguage = (MultiLanguage)saved;
        if (saved < Nothing || IsLanguageEnabled(saved)) return static _ => false;
        var device = MultiLanguageTable.GetLanguageIdBySystemLanguage();
        return IsLanguageEnabled(device) ? row => row.id == device : static row => row.isDefault == 1;
    }

    void Take(MultiLanguageECont row)
    {
        curLanguage = (MultiLanguage)row.id;
        SetUsingLanguage((int)row.id);
        SetUsingLanguageShortName(row.depName ?? "");
        GameTips.Instance.Init();
    }

    void SetDiffResInfo()
    {
        diffDic.Clear();
        foreach (var row in DiffLanguageResTable.GetDiffLanguageResInfoList() ?? [])
        {
            var languages = diffDic[row.filename ?? ""] = [];
            foreach (var part in (row.language ?? "").Split(','))
            {
                if (int.TryParse(part, CultureInfo.InvariantCulture, out var id)) languages.Add((MultiLanguage)id);
                else CustomDebug.LogError($"'{part}' is no language of resource {row.filename}.");
            }
        }
    }

    /// <summary>The scripts have changed the language; they save it, too.</summary>
    void onChangeLanguage(int id, object? obj)
    {
        FontLab.Instance.RemoveResRefDirectly(PathManager.UIFontPath("fnt_main"));
        FontLab.Instance.RemoveResRefDirectly(PathManager.UIFontPath("fnt_special"));
        curLanguage = (MultiLanguage)Convert.ToInt32(obj, CultureInfo.InvariantCulture);
        GameTips.Instance.Init();
        TextTable.ClearCachedText();
        ItemTable.ClearCachedText();
        FlynumManager.Instance.ChangeLanaguge();
        UICompInstanceManager.Instance.ChangeLanguage();
        TimeManager.Instance.ChangeLanguage();
        MainIconManager.Instance.ChangeLanguage();
        ResourcesHelper.ChangeLanguage();
    }
}
