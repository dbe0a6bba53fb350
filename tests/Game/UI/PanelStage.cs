using System.Text;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>
/// A game with the UI running, templates for an image, a text and a button, and an atlas "tex_a" with the sprites "red" and
/// "blue". Tests install their own panels.
/// </summary>
sealed class PanelStage : IDisposable
{
    public const string Image = """ "imageCompData": { "isInited": true, "color": "#ffffff" } """;

    public const string Text = """ "textCompData": { "isInited": true } """;

    readonly ContentStage content;

    public PanelStage(int width = 720, int height = 1280, bool withTemplates = true)
    {
        Window = new HeadlessWindow(width, height);
        content = new ContentStage(Window);
        App.World.Create("managers").Add<Managers>();
        InputManager.Instance.Init();
        UIManager.Instance.Init();
        var sprite = SpriteFormat.Write("ui/texture/tex_a", default, default, default);
        var texture = ("tex_a", "texture", content.Texture());
        content.Install("ui/texture/tex_a.bndl", texture, ("red", "sprite", sprite), ("blue", "sprite", sprite));
        foreach (var template in new[] { "image_1", "text_1", "button_1" })
        {
            content.Install($"ui/style/{template}.bndl", (template, "template", "{}"u8.ToArray()));
        }
        const string Style = """{ "styleContentList": ["image_1", "text_1", "button_1"] }""";
        InstallRecord("ui/styleconfig/style", nameof(StyleContent), Style);
        if (withTemplates) LoadTemplates();
    }

    public ContentStage Content => content;

    public GameStage Stage => content.Stage;

    public App App => Stage.App;

    public HeadlessWindow Window { get; }

    /// <summary>The panel show and hide notifications so far, such as "+bag -bag".</summary>
    public string Notices { get; private set; } = "";

    /// <summary>Returns the JSON members for a 100 x 50 element centred on the screen.</summary>
    /// <param name="more">Additional JSON members.</param>
    public static string Element(string type, string customId, string more = "") => $$"""
        "elemType": "{{type}}", "customId": "{{customId}}",
        "rtCompData": { "isInited": true, "deltaSize": [100, 50], "anchorMin": [0.5, 0.5], "anchorMax": [0.5, 0.5],
          "pivot": [0.5, 0.5], "scale": [1, 1, 1] } {{(more.Length > 0 ? "," : "")}} {{more}}
        """;

    public void LoadTemplates()
    {
        UIManager.Instance.OnHotResUpdateCompleted();
        Stage.StepUntil(() => UIManager.Instance.HasTemplates);
        var bus = NotificationManager.Instance;
        bus.AddMessage(ENotificationInfo.UIPanelShow, (_, panel) => Notices = $"{Notices} +{panel}".Trim());
        bus.AddMessage(ENotificationInfo.UIPanelHide, (_, panel) => Notices = $"{Notices} -{panel}".Trim());
    }

    /// <param name="elements">The JSON members of each element. An element without an id gets its index.</param>
    public void Install(string panel, params string[] elements)
    {
        var list = string.Join(",", elements.Select(static (one, i) =>
            one.Contains("\"elemId\"") ? $"{{ {one} }}" : $$"""{ "elemId": "{{i}}", {{one}} }"""));
        InstallRecord($"ui/groupconfig/{panel}", nameof(UIGroupVO), $$"""{ "elemOrderCount": 7, "elemDataList": [{{list}}] }""");
    }

    public void InstallRecord(string path, string type, string json) =>
        content.Install($"{path}.bndl", (Path.GetFileName(path), type, Encoding.UTF8.GetBytes(json)));

    /// <summary>Requests a panel and steps until it has loaded and finished entering.</summary>
    public UICompInstance Open(string panel, bool show = true, bool asCell = false)
    {
        var instance = UICompInstanceManager.Instance.RequestRes(panel, null, needSelfCanvas: !asCell);
        if (show) instance.Show();
        Stage.StepUntil(() => instance.Status == UICompInstance.PanelStatus.Normal);
        return instance;
    }

    public void Press(float x, float y, int finger = 0) => Touch(WindowEventKind.PointerPressed, x, y, finger);

    public void Move(float x, float y, int finger = 0) => Touch(WindowEventKind.PointerMoved, x, y, finger);

    public void Release(float x, float y, int finger = 0) => Touch(WindowEventKind.PointerReleased, x, y, finger);

    public void Dispose() => content.Dispose();

    void Touch(WindowEventKind kind, float x, float y, int finger)
    {
        Window.Push(new WindowEvent(kind, x, y, finger));
        Stage.Step();
    }

    /// <summary>Updates the managers in place of the game's root component.</summary>
    [FrameOrder(Update = int.MinValue)]
    sealed class Managers : Component
    {
        protected override void OnUpdate()
        {
            InputManager.Instance.Update();
            UIManager.Instance.Update();
        }
    }
}
