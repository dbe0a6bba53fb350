using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>Finds the icons of the main screen by the names of their sprites, such as "bag".</summary>
static class Icons
{
    public const string Panel = MainIconManager.MAIN_ICON_PANEL;

    public static uint Id(string name) =>
        MainIconTable.funcIdList.First(id => MainIconTable.GetMainIconECont(id)!.icon == $"rtex_main/{name}");

    /// <summary>Returns the id of the icon's element; the name is that of its sprite.</summary>
    public static string Button(string name) => $"btn_demo_bg@{Id(name)}";

    /// <summary>Whether the icon is on the screen and has stopped sliding.</summary>
    public static bool IsReady(string name) => Panels.Element(Panel, Button(name)) is { IsActuallyShowing: true }
        && MainIconManager.Instance.IsUpdateLeftFrameZero();

    /// <summary>The texts on the icon that are not empty: the number on its red dot, its caption and its timer.</summary>
    public static string Caption(string name) => string.Join(' ', Panels.Element(Panel, Button(name))!.Object.GetAll<Text>()
        .Select(static text => text.Content).Where(static text => text != ""));
}
