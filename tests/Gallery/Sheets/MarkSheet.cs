/*
 * Draws meshes and full-screen effects with materials whose parameters change over time. Build
 * creates the materials, the light and three cameras, and places a large view above six small
 * images. On each update the meshes are submitted again on layers that decide which cameras see
 * them. The map and shadow images are camera targets, while the other four are blitted from the
 * main view's texture. All render textures belong to this sheet and are destroyed with it.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>The preloaded materials and the post effects, driven as the game drives them.</summary>
sealed class MarkSheet : Sheet
{
    public static readonly Rect ViewArea = new(0, 440, 620, 560);

    const float CycleSeconds = 2;
    const int TileWidth = 200, TileHeight = 180;

    static readonly string[] TileNames = ["bloom", "grey", "map", "fade", "small fade", "shadow"];
    static readonly string[] MapMarkers = ["playerdir", "enemy", "boss", "jumppoint", "cantaketask", "finishtask"];

    /// <summary>
    /// Twice the displayed size of 200 by 180 in each direction. Keyed by the same names that give
    /// the tiles their places and captions.
    /// </summary>
    readonly Dictionary<string, RenderTexture> tiles = TileNames.ToDictionary(name => name, _ => new RenderTexture(400, 360));
    readonly Mesh ring = MarkMeshes.TargetRing(), wall = MarkMeshes.Wall(6), marker = MarkMeshes.MapMarker();
    readonly Mesh fan = MarkMeshes.Sector(0, 3, 100), disc = MarkMeshes.Sector(0, 1.4f, 360), lane = MarkMeshes.Lane(1.3f, 3.2f);
    /// <summary>
    /// The outline climbs to the lip at 1.65, then turns inwards and down to the axis, which closes
    /// the mouth with an inner surface.
    /// </summary>
    readonly Mesh vase = Lathe.Revolve(
        new(0, 0), new(0.25f, 0), new(0.3f, 0.25f), new(0.5f, 0.7f), new(0.45f, 1.05f), new(0.17f, 1.35f), new(0.25f, 1.65f),
        new(0.15f, 1.6f), new(0, 1.3f));

    Camera view = null!;
    Material bloom = null!, grey = null!, xray = null!, porcelain = null!;

    RenderPipeline Pipeline => App.RenderPipeline;

    /// <summary>
    /// Runs from 0 up to 1 every two seconds, then jumps back to 0.
    /// </summary>
    float Progress => App.Clock.Time / CycleSeconds % 1;

    /// <summary>The area of a small image, relative to <see cref="Sheet.Bounds"/>.</summary>
    public static Rect TileArea(string name)
    {
        // Three to a row, with the second row lower: "fade" has index 3, which gives x = 0 and y =
        // 240 - 215 = 25. The name must be one of TileNames.
        var index = Array.IndexOf(TileNames, name);
        return new Rect(index % 3 * 210, 240 - (index / 3 * 215), TileWidth, TileHeight);
    }

    public override void Build(Transform area)
    {
        bloom = BuiltIn("PostEffect/BloomEffect");
        grey = BuiltIn("PostEffect/GreyEffect");
        xray = BuiltIn("Effect/Xray");
        xray.SetColor("_MainColor", Palette.Porcelain);
        porcelain = new Material(Art.Find<Shader>("shader/ink")) { MainTexture = Art.Find<Texture2D>("vase") };
        App.World.Create("light", Transform).Add<DirectionalLight>().Transform.Euler = new Vector3(40, 40, 0);
        // Has to come before the view is placed, since it creates the texture that the view shows.
        AddCameras();
        area.Put("view", ViewArea).Object.Add<RawImage>().Texture = view.Target;
        foreach (var name in TileNames)
        {
            var tile = TileArea(name);
            area.PutImage("backing", tile, null).Color = Palette.WetInk;
            area.Put(name, tile).Object.Add<RawImage>().Texture = tiles[name];
            area.PutText(tile with { Y = tile.Y - 28, Height = 26 }, 18, name, TextAnchor.UpperCenter).Color = Palette.WetInk;
        }
    }

    protected override void OnUpdate()
    {
        // Everything drawn as a mesh is submitted anew on each update; nothing here keeps it
        // between frames.
        DrawTargets();
        DrawWarnings();
        Draw(wall, Preloaded("blockwall/blockwallmat"), new Vector3(-0.8f, 0, 3.6f), yaw: -10);
        xray.SetFloat("_Percent", Progress);
        Draw(vase, xray, new Vector3(3.4f, 0, 3));
        DrawMap();
        // These show the view of the previous frame.
        DrawBloom(view.Target!, tiles["bloom"]);
        Pipeline.Blit(view.Target!, tiles["grey"], grey);
        DrawFade("screenfademat", tiles["fade"], frozen: Art.Find<Texture2D>("landscape"));
        DrawFade("screensmallfademat", tiles["small fade"], frozen: null);
    }

    protected override void OnDestroyed()
    {
        // The map and shadow cameras render into tiles, so only the main view's target has to be
        // added.
        foreach (var texture in tiles.Values.Append(view.Target!)) texture.Destroy();
    }

    static Material Preloaded(string key) => Art.Find<Material>($"pkg/preres#assets/res/{key}.material.json");

    Material BuiltIn(string shader) => new(Pipeline.Shaders.Find(shader)!);

    void AddCameras()
    {
        // One texel for each unit of the view's area, 620 by 560.
        var target = new RenderTexture((int)ViewArea.Width, (int)ViewArea.Height);
        // Sees the Player layer too, so the three small vases appear here as well as in the shadow
        // image, whose camera sees nothing else.
        view = AddCamera(target, Layers.Default | Layers.Player, new Vector3(0, 9, -10.7f), pitch: 39);
        view.Background = Palette.Paper;
        view.FieldOfView = 36;
        var map = AddCamera(tiles["map"], Layers.Map, new Vector3(0, 10, 0), pitch: 90);
        map.Orthographic = true;
        // Half of the visible height, so the map image spans 8 metres from top to bottom.
        map.HalfHeight = 4;
        var shadow = AddCamera(tiles["shadow"], Layers.Player, new Vector3(0, 6.5f, -10), pitch: 40);
        shadow.Orthographic = true;
        shadow.HalfHeight = 3.4f;
        shadow.ReplacementShader = Art.Find<Shader>("pkg/preres#assets/res/shadowshader.shader");
    }

    Camera AddCamera(RenderTexture target, Layers layers, Vector3 position, float pitch)
    {
        var camera = App.World.Create("camera", Transform).Add<Camera>();
        camera.Target = target;
        camera.Layers = layers;
        camera.Background = default;
        camera.Transform.Position = position;
        camera.Transform.Euler = new Vector3(pitch, 0, 0);
        return camera;
    }

    void Draw(Mesh mesh, Material material, Vector3 position, float yaw = 0, float scale = 1, Layers layer = Layers.Default)
    {
        // Scales first, then turns. The translation is set afterwards, so the position is neither
        // scaled nor rotated.
        var toWorld = Matrix4x4.CreateScale(scale) * Matrix4x4.CreateRotationY(float.DegreesToRadians(yaw));
        Pipeline.DrawMesh(mesh, toWorld with { Translation = position }, material, layer);
    }

    void DrawTargets()
    {
        var selected = Preloaded("selectedmat");
        selected.SetTextureScaleOffset(Material.MainTextureName, Vector2.One, new Vector2(App.Clock.Time, 0));
        for (var type = 0; type < 3; type++)
        {
            var position = new Vector3((type - 1) * 2.6f, 0, -3.4f);
            // One material serves all three rings, which stand at x = -2.6, 0 and 2.6, so the type
            // is set just before each draw.
            selected.SetFloat("_Type", type);
            Draw(ring, selected, position with { Y = 0.1f }, scale: 0.8f);
            Draw(vase, porcelain, position, scale: 0.7f, layer: Layers.Player);
        }
    }

    void DrawWarnings()
    {
        var alarm = Preloaded("alarmmat");
        // The offset carries the progress of the warning, and the clamp keeps it off exactly 0 and
        // 1. The disc, the fan and the lane share the material and so advance together.
        alarm.SetTextureScaleOffset(Material.MainTextureName, Vector2.One, new Vector2(Math.Clamp(Progress, 0.001f, 0.999f), 0));
        Draw(disc, alarm, new Vector3(-3.3f, 0, 0));
        Draw(fan, alarm, new Vector3(0.4f, 0, -1));
        Draw(lane, alarm, new Vector3(3.3f, 0, -1.6f), yaw: 10);
    }

    void DrawMap()
    {
        // The map camera looks down from a height of 10, so height decides what covers what: this
        // disc with a radius of 7 lies at 0, the smaller one with a radius of 3.5 at 1, and the
        // markers at 5.
        Draw(disc, Preloaded("map/bg/notwalkablemapmat"), Vector3.Zero, scale: 5, layer: Layers.Map);
        Draw(disc, Preloaded("map/bg/mapmat"), Vector3.UnitY, scale: 2.5f, layer: Layers.Map);
        for (var i = 0; i < MapMarkers.Length; i++)
        {
            // Two rows of three: marker 4 is in the middle of the second row, at x = 0 and z = 1.1
            // - 2.4 = -1.3.
            var position = new Vector3(((i % 3) - 1) * 2.2f, 5, 1.1f - (i / 3 * 2.4f));
            var (yaw, scale) = MapMarkers[i] switch { "playerdir" => (-45, 0.8f), "jumppoint" => (0, 1.6f), _ => (90, 0.8f) };
            Draw(marker, Preloaded($"map/content/{MapMarkers[i]}mat"), position, yaw, scale, Layers.Map);
        }
    }

    void DrawBloom(RenderTexture source, RenderTexture destination)
    {
        // Works at an eighth of the size, 77 by 70 for a view of 620 by 560, which makes the blur
        // cheap and wide.
        var (width, height) = (source.Width / 8, source.Height / 8);
        var (first, second) = (Pipeline.Rent(width, height), Pipeline.Rent(width, height));
        Pipeline.Copy(source, first);
        Pipeline.Blit(first, second, bloom, pass: 0);
        // Pass 1 runs twice with the offset along one axis at a time, first vertical and then
        // horizontal, swapping the two textures. The result ends up in second, which the last pass
        // combines with the full-size source.
        bloom.SetVector("_Offsets", Vector4.UnitY);
        Pipeline.Blit(second, first, bloom, pass: 1);
        bloom.SetVector("_Offsets", Vector4.UnitX);
        Pipeline.Blit(first, second, bloom, pass: 1);
        bloom.SetTexture("_BlurTex", second);
        Pipeline.Blit(source, destination, bloom, pass: 2);
        // Only now, because the last blit still reads second through the material.
        Pipeline.Return(first);
        Pipeline.Return(second);
    }

    void DrawFade(string name, RenderTexture destination, Texture? frozen)
    {
        var fade = Preloaded($"screeneffect/fade/{name}");
        fade.SetFloat("_Percent", Progress);
        // Set on every call, also when there is no frozen image, so the argument alone decides
        // what the material holds.
        fade.SetTexture("_OldTex", frozen);
        Pipeline.Blit(view.Target!, destination, fade);
    }
}
