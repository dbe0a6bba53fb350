/*
 * Reads the display level from Config.defaltLODLevel on each call, keeping no state.
 */
namespace Vorn.Core;

public static class GameSetting
{
    public static void Init() { }

    public static int GetDisplayLevel() => Config.defaltLODLevel;

    public static void LoadSettingWhenLuaTableLoaded() { }
}
