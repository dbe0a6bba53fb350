using System.Globalization;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>The built-in languages; the language table may define more.</summary>
public enum MultiLanguage
{
    simpleChinese = 1,
    traditionalChinese,
    english,
}

/// <summary>The folders that hold a language's resources.</summary>
/// <param name="suffix">The language suffix appended to each folder name.</param>
public sealed class DiffPath(string? suffix)
{
    public string UIPath { get; } = "ui" + suffix;
    public string AudioPath { get; } = "audio" + suffix;
    public string FxPath { get; } = "fx" + suffix;
    public string PkgPath { get; } = "pkg" + suffix;
}

/// <summary>The current language: the player's choice, else the device's language, else the table's default.</summary>
public sealed class MultiLanguageManager
{
    const int NotSaved = -1;

    static readonly DiffPath defaultPath = new("");

    readonly Dictionary<MultiLanguage, DiffPath> multiLanguageDiffPath = [];
    readonly Dictionary<MultiLanguage, float> fontScalingRatio = [];

    /// <summary>For each file name, the languages that have a localised version.</summary>
    readonly Dictionary<string, HashSet<MultiLanguage>> diffDic = [];

    readonly BusHandlers busHandlers;

    public MultiLanguageManager() =>
        busHandlers = new BusHandlers { Messages = [(ENotificationInfo.ChangeLanguage, onChangeLanguage)] };

    [ForScripts]
    public static MultiLanguageManager Instance => Shared.Of<MultiLanguageManager>();

    /// <summary>0 until a language is selected.</summary>
    [ForScripts]
    public MultiLanguage curLanguage { get; private set; }

    /// <summary>Known before the language tables are, except for a language that only they define.</summary>
    DeviceLanguage? ChosenLanguage => (curLanguage == 0 ? (MultiLanguage)GetPrefUsingLanguage() : curLanguage) switch
    {
        MultiLanguage.simpleChinese => DeviceLanguage.ChineseSimplified,
        MultiLanguage.traditionalChinese => DeviceLanguage.ChineseTraditional,
        MultiLanguage.english => DeviceLanguage.English,
        _ => null,
    };

    /// <summary>Preference keys; they differ per platform id.</summary>
    string CurLanguageString => field ??= "CurLanguage_" + NativeInterfaceHelp.GetPlatform();
    string CurLanguageShortName => field ??= "CurLanguageShortName_" + NativeInterfaceHelp.GetPlatform();

    DiffPath Folders => multiLanguageDiffPath.GetValueOrDefault(curLanguage, defaultPath);

    public void Init() => busHandlers.Register();

    public void Destroy() => busHandlers.Remove();

    /// <summary>Selects the language of the files that are read before any content has loaded. Needs no tables.</summary>
    public void LocalizeBuiltInFiles()
    {
        App.Current.BuiltIn.Language = ChosenLanguage;
        GameTips.Instance.Init();
    }

    /// <summary>Selects the language. The language tables must be loaded.</summary>
    public void SetMultiLanguageInfo()
    {
        var isFallback = RestoreSavedLanguage();
        multiLanguageDiffPath.Clear();
        fontScalingRatio.Clear();
        foreach (var row in MultiLanguageTable.GetMultiLanguageInfoList() ?? [])
        {
            var id = (MultiLanguage)row.id;
            fontScalingRatio[id] = row.fontScale == 0 ? 1 : row.fontScale;
            multiLanguageDiffPath[id] = new DiffPath(row.depName);
            if (isFallback(row)) ApplyLanguage(row);
        }
        SetDiffResInfo();
    }

    public bool IsLanguageEnabled(int id) => id >= 0 && MultiLanguageTable.GetMultiLanguageInfo((uint)id) is { forbidden: not 1 };

    /// <returns>-1 when none was saved.</returns>
    public int GetPrefUsingLanguage() => App.Current.Preferences.GetInt(CurLanguageString, NotSaved);

    [ForScripts]
    public void SetUsingLanguage(int language) => App.Current.Preferences.SetInt(CurLanguageString, language);

    public string GetPrefUsingLanguageShortName() => App.Current.Preferences.GetString(CurLanguageShortName);

    public void SetUsingLanguageShortName(string name) => App.Current.Preferences.SetString(CurLanguageShortName, name);

    public string GetCurLanguageString() => CurLanguageString;

    public string GetCurLanguageShortName() => CurLanguageShortName;

    public string GetDependUIFolderName() => Folders.UIPath;

    public string GetDependAudioFolderName() => Folders.AudioPath;

    public string GetDependFxFolderName() => Folders.FxPath;

    public string GetDependPkgFolderName() => Folders.PkgPath;

    /// <summary>The current language's scale factor for font sizes.</summary>
    public float GetTextScalingRatio() => fontScalingRatio.GetValueOrDefault(curLanguage, 1);

    public bool IsChinese() => curLanguage is MultiLanguage.simpleChinese or MultiLanguage.traditionalChinese;

    /// <summary>Whether a file is localised for the current language. Simplified Chinese uses the base files.</summary>
    public bool IsExistOtherLanguageVersion(string fileName) =>
        curLanguage != MultiLanguage.simpleChinese && diffDic.GetValueOrDefault(fileName)?.Contains(curLanguage) == true;

    /// <summary>The suffix of this regional edition's default language.</summary>
    public string getLanguageShortName() => GetDefaultLanguageShortName();

    static string GetDefaultLanguageShortName() => NativeInterfaceHelp.GetPlatform() switch
    {
        "42" or "48" => "_en",
        "46" => "_tc",
        "49" => "_kr",
        "52" => "_vn",
        _ => "",
    };

    /// <summary>Applies the saved language if it is enabled; otherwise the returned predicate picks the fallback row.</summary>
    Predicate<MultiLanguageECont> RestoreSavedLanguage()
    {
        var saved = GetPrefUsingLanguage();
        if (IsLanguageEnabled(saved)) curLanguage = (MultiLanguage)saved;
        if (saved < NotSaved || IsLanguageEnabled(saved)) return static _ => false;
        var device = MultiLanguageTable.GetLanguageIdBySystemLanguage();
        return IsLanguageEnabled(device) ? row => row.id == device : static row => row.isDefault == 1;
    }

    void ApplyLanguage(MultiLanguageECont row)
    {
        curLanguage = (MultiLanguage)row.id;
        SetUsingLanguage((int)row.id);
        SetUsingLanguageShortName(row.depName ?? "");
        LocalizeBuiltInFiles();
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
                else CustomDebug.LogError($"Resource {row.filename} lists an invalid language id '{part}'.");
            }
        }
    }

    /// <summary>
    /// A font that all languages share stays cached. Texts that outlive the change keep a dropped font alive, so each change
    /// would add a copy of it: 1.8 MB with its atlas for the sample world's font.
    /// </summary>
    void DropFontIfLocalised(string name)
    {
        if (diffDic.ContainsKey(name)) FontLab.Instance.RemoveResRefDirectly(PathManager.UIFontPath(name));
    }

    /// <summary>Handles a language change made by the scripts, which also save the preference.</summary>
    void onChangeLanguage(int id, object? obj)
    {
        DropFontIfLocalised("fnt_main");
        DropFontIfLocalised("fnt_special");
        curLanguage = (MultiLanguage)Convert.ToInt32(obj, CultureInfo.InvariantCulture);
        LocalizeBuiltInFiles();
        TextTable.ClearCachedText();
        ItemTable.ClearCachedText();
        ActorManager.Instance.ChangeLanguage();
        ActorEventListener.expText = null;
        FlynumManager.Instance.ChangeLanaguge();
        UICompInstanceManager.Instance.ChangeLanguage();
        OverHeadManager.Instance.ChangeLanguage();
        BloodUIManager.Instance.ChangeLanguage();
        TimeManager.Instance.ChangeLanguage();
        MainIconManager.Instance.ChangeLanguage();
        // Their texts have just been cleared with those of all panels.
        ItemAddManager.Instance.OnExit();
        ResourcesHelper.ChangeLanguage();
    }
}
