using System.Globalization;
using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>File types that are requested without an extension.</summary>
public enum ResExtType
{
    Lua,
    Excel,
    Proto,
    Art,
    Video,
}

/// <summary>
/// Defines all resource paths. The game requests logical paths such as "scene/go/lookout.bndl"; <see cref="Md5"/> turns them
/// into stored file names, which are looked up in the local folders defined here.
/// </summary>
public static partial class PathManager
{
    internal const string LocalListName = "hotInfo.txt";

    const string Package = "!/assets/";
    const string Bundle = ".bndl";

    /// <summary>The length of an image extension such as ".png".</summary>
    const int ExtensionLength = 4;

    // Local folders and files.

    public static string DataPath => $"{Files.DataPath}{Package}res/";

    public static string PersistentDataPath => $"{Files.PersistentPath}/res/";

    public static string BaseInfoPath => PersistentDataPath;

    /// <summary>The staging folder of an unfinished update.</summary>
    public static string TempInfoPath => $"{Files.PersistentPath}/resHot/";

    public static string TestInfoPath => $"{Files.PersistentPath}/resTestHot/";

    public static string SoundDirPath => $"{PersistentDataPath}msc/";

    public static string AssemblyCodeFilePath => $"{BaseInfoPath}Assembly-Code.dll";

    static Files Files => App.Current.Files;

    public static string SoundPath(string fileName) => $"{SoundDirPath}{fileName}.wav";

    public static string BaseHotInfo() => BaseInfoPath + LocalListName;

    public static string TempHotInfo() => TempInfoPath + LocalListName;

    public static string TestHotInfo() => TestInfoPath + LocalListName;

    public static string CndHotInfo() => BaseInfoPath + ResFileManager.infoName;

    public static string CndOpInfo() => BaseInfoPath + ResFileManager.opinfoName;

    public static string GetDataDownPath(string url) => $"jar:file://{DataPath}{url}";

    public static string GetResourcesDownPath(string url) => $"jar:file://{Files.DataPath}{Package}Resources/{url}";

    // Logical paths.

    public static string ExcelPath(string fileName, bool withExtName) =>
        WithExtension($"exlfile/{fileName}", ResExtType.Excel, withExtName);

    public static string GetLuaFile(string name, bool withExtName) =>
        WithExtension($"lua/{name}", ResExtType.Lua, withExtName);

    public static string GetPBFile(string fileName, bool withExtName) =>
        WithExtension($"pb/{fileName}", ResExtType.Proto, withExtName);

    public static string GetVideoPath(string fileName, bool withExtName) =>
        WithExtension($"video/{fileName}", ResExtType.Video, withExtName);

    public static string GetPreRes(bool withExtName) => WithExtension("pkg/preres", ResExtType.Art, withExtName);

    public static string GetPatchPath() => "patch/Assembly-Code.patch";

    public static string ActorMeshNameToRelatePath(string typeName) => $"actor/mesh/{typeName}{Bundle}";

    public static string ActorMatConfigToRelatePath(string typeName) => $"actor/matref/{typeName}{Bundle}";

    public static string ActorMatToRelatePath(string typeName) => $"actor/mat/{typeName}{Bundle}";

    public static string ActorTypeNameToAnimatorRelatePath(string typeName) => $"actor/animator/{typeName}{Bundle}";

    internal static string ActorBonePath(string boneName) => $"actor/go/bone_{boneName}{Bundle}";

    internal static string ActorAnimatorConfigPath(string boneName) => $"actor/animatorref/atrl_charactor_{boneName}{Bundle}";

    public static string ActorPartNameToPartRelatePath(string typeName) => $"actor/part/part_{typeName}{Bundle}";

    public static string EntityMotionInfoPath(uint entityID) =>
        string.Create(CultureInfo.InvariantCulture, $"actor/config/entity_{entityID}{Bundle}");

    public static string PropResInfoPath(string resName) => $"actor/goref/{resName}{Bundle}";

    public static string PropResPath(string resName) => $"actor/go/{resName}{Bundle}";

    public static string NavmeshRelatePath(string sceneName) => $"scene/nav/{sceneName}{Bundle}";

    public static string DupConfigRelatePath(string configName) => $"dup/info/{configName}{Bundle}";

    public static string UIGroupConfigInfoPath(string fileName) => $"ui/groupconfig/{fileName}{Bundle}";

    public static string UIStyleConfigPath(string fileName) => $"ui/styleconfig/{fileName}{Bundle}";

    public static string UIStylePrefabPath(string fileName) => $"ui/style/{fileName}{Bundle}";

    public static string UITexturePath(string fileName) => $"ui/texture/{fileName}{Bundle}";

    public static string UIFontPath(string fileName) => $"ui/fnt/{fileName}{Bundle}";

    public static string EffectResInfoPath(string fileName) => $"fx/info/{fileName}_fxinfo{Bundle}";

    public static string EffectResGOPath(string fileName) => $"fx/go/{fileName}{Bundle}";

    public static string StoryPath(string id) => $"story/{id}{Bundle}";

    public static string AudioPath(string id) => $"audio/{id}{Bundle}";

    /// <summary>Returns the path of a full-resolution scene texture, given its low-resolution file name.</summary>
    public static string GetHighTextNameByLowText(string s)
    {
        var known = Shared.Of<HighTextures>();
        if (known.TryGetValue(s, out var path)) return path;
        return known[s] = $"scene/tex/{s[..Math.Max(0, s.Length - ExtensionLength)]}{Bundle}";
    }

    public static string GetPathByType(StringBuilder sb, ResExtType type) => sb.Append(ExtensionOf(type)).ToString();

    /// <summary>Returns the local path of a stored file.</summary>
    internal static string GetStoredPath(EFileSources source, string storedName) =>
        source == EFileSources.DataPath ? GetDataDownPath(storedName) : PersistentDataPath + storedName;

    internal static string ExtensionOf(ResExtType type) => type switch
    {
        ResExtType.Lua => ".txt",
        ResExtType.Excel => ".bytes",
        ResExtType.Proto => ".pb",
        ResExtType.Art => Bundle,
        ResExtType.Video => ".mp4",
        _ => "",
    };

    static string WithExtension(string path, ResExtType type, bool withExtName) =>
        withExtName ? path + ExtensionOf(type) : path;

    sealed class HighTextures : Dictionary<string, string>;
}
