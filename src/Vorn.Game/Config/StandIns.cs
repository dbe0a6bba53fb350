global using static Vorn.Core.StandInTypes;
using Vorn.Engine;
using Vorn.UI;

// What of other subsystems the tables call, until it is built.
namespace Vorn.Core;

/// <summary>Members that classes don't have yet. Each gives way to the real one as soon as there is one.</summary>
static class StandInMembers
{
    extension(NativeInterfaceHelp)
    {
        public static string GetPlatform() => App.Current.Shell.Call<string>("getPlatformId") ?? "";
    }

    extension(PathManager)
    {
        public static string ExcelPath(string fileName, bool withExtName) => $"exlfile/{fileName}{(withExtName ? ".bytes" : "")}";

        public static string UIFontPath(string fileName) => $"ui/fnt/{fileName}.bndl";
    }

    extension(ResourcesHelper)
    {
        public static void ChangeLanguage() { }
    }

    /// <summary>Reads plain files of the package. A table that it lacks counts as empty.</summary>
    public static string LoadTextFileAsset(
        this LoadController loader, string path, BaseDelegate<string, object?> doFinish, ResExtType extType, bool bDecrypt)
    {
        var file = App.Current.Files.Read($"{App.Current.Files.DataPath}!/assets/res/{path}.bytes") ?? [];
        loader.Delay(0, () => doFinish(path, file));
        return path;
    }

    public static void RemoveResRefDirectly(this FontLab fonts, string name) { }

    public static void ChangeLanguage(this UICompInstanceManager panels) { }

    public static void ChangeLanguage(this TimeManager time) { }

    public static void UpdateActorMaxShowCount(this ActorManager actors, int[]?[] arrInt) { }

    public static void UpdateActorModelMaxShowCount(this ActorManager actors, int count) { }
}

/// <summary>They are found here only as long as <see cref="Vorn.Core"/> has none of their name itself.</summary>
public static class StandInTypes
{
    public enum ResExtType
    {
        Lua,
        Excel,
        Proto,
        Art,
        Video,
    }
}

public static class ItemTable
{
    public static void ClearCachedText() { }
}

public sealed class FlynumManager
{
    public static FlynumManager Instance => Shared.Of<FlynumManager>();

    public void ChangeLanaguge() { } // sic
}

public sealed class MainIconManager
{
    public static MainIconManager Instance => Shared.Of<MainIconManager>();

    public void ChangeLanguage() { }
}

public static class LoadingTable
{
    public static string? FindNextLoadingImg() => null;
}

public static class UIIDTable
{
    public static string? GetImagePathByID(int id) => null;
}
