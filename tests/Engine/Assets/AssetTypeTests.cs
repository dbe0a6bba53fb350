/*
 * Writes assets in their binary or JSON form, packs them into an in-memory bundle and checks what
 * the engine loads back, or what it logs when the data is bad. The tests go through Open, which
 * builds the bundle and opens it in the stage's App, and then call Load or LoadSprites on the
 * result. xUnit creates a new instance for each test case, so the stage, its registered asset
 * types, its open bundles and its log lines start fresh. Types that the tests add themselves must
 * be registered before an asset of that type is loaded.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

/// <summary>Loading of sprites, meshes, materials and records from bundles.</summary>
public sealed class AssetTypeTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Leaves the bundle open under its id, so that a bundle opened later in the same test can
    /// refer to its assets.
    /// </summary>
    Bundle Open(string id, params (string Name, string Type, byte[] Data)[] assets)
    {
        var writer = new BundleWriter(id);
        foreach (var (name, type, data) in assets) writer.Add(name, type, data);
        return stage.App.Bundles.Open(writer.ToArray(), id)!;
    }

    byte[] Texture() => TextureFormat.Write(4, 4, default, default, stage.App.Images.EncodePng(new Texture2D(4, 4)));

    [Fact]
    public void Sprites_of_an_atlas_share_its_texture()
    {
        // The sprites name their texture by bundle id, here the id of the bundle they are in. No
        // bundle with the id ui/elsewhere is open, so 'lost' is left out of the result and
        // accounts for the one log line.
        var atlas = Open("ui/atlas",
            ("atlas", "texture", Texture()),
            ("coin@2", "sprite", SpriteFormat.Write("ui/atlas", new Rect(1, 2, 3, 2), Vector2.UnitX, new Borders(1, 2, 3, 4))),
            ("sword", "sprite", SpriteFormat.Write("ui/atlas", new Rect(0, 0, 1, 1), default, default)),
            ("lost", "sprite", SpriteFormat.Write("ui/elsewhere", default, default, default)));
        var sprites = atlas.LoadSprites();
        Assert.Equal(["coin@2", "sword"], sprites.Select(sprite => sprite.Name));
        Assert.Equal((new Rect(1, 2, 3, 2), Vector2.UnitX), (sprites[0].Area, sprites[0].Pivot));
        Assert.Equal(new Borders(1, 2, 3, 4), sprites[0].Borders);
        Assert.All(sprites, sprite => Assert.Same(atlas.Load("atlas"), sprite.Texture));
        Assert.Contains("'lost'", Assert.Single(stage.Lines).Text);
    }

    /// <summary>
    /// Returns a new mesh on each call, so a test may damage its copy. Uv is left unset and the
    /// middle submesh is empty, to show that absent and empty parts keep their place.
    /// </summary>
    static Mesh Triangle() => new()
    {
        Vertices = [new(0, 0, 0), new(0, 2, 0), new(1, 0, 0)],
        Normals = [new(0, 0, -1), new(0, 0, -1), new(0, 0, -1)],
        Uv2 = [new(0, 0), new(0, 1), new(1, 0)],
        Colors = [new(1, 2, 3), new(4, 5, 6), new(7, 8, 9)],
        Weights = [new(1, 0, 0, 0, Vector4.UnitX), new(2, 0, 0, 0, Vector4.UnitX), new(3, 0, 0, 0, Vector4.UnitX)],
        Submeshes = { new[] { 0, 1, 2 }, Array.Empty<int>(), new[] { 2, 0, 1 } },
    };

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Mesh_round_trips_with_all_its_data(bool isFigure)
    {
        var original = Triangle();
        // One distant entry for each of the three submeshes, with the last two empty.
        if (isFigure) original.DistantSubmeshes.AddRange([[0, 1, 2], [], []]);
        var mesh = (Mesh)Open("mesh", ("hill", "mesh", MeshFormat.Write(original))).Load("hill")!;
        Assert.Equal(original.Vertices, mesh.Vertices);
        Assert.Equal(original.Normals, mesh.Normals);
        Assert.Empty(mesh.Uv);
        Assert.Equal(original.Uv2, mesh.Uv2);
        Assert.Equal(original.Colors, mesh.Colors);
        Assert.Equal(original.Weights, mesh.Weights);
        Assert.Equal(original.Submeshes, mesh.Submeshes);
        Assert.Equal(original.DistantSubmeshes, mesh.DistantSubmeshes);
        // The bounds follow from the vertices: x runs from 0 to 1, y from 0 to 2, and z stays 0.
        Assert.Equal((new Vector3(0, 0, 0), new Vector3(1, 2, 0)), mesh.Bounds);
    }

    [Theory]
    [InlineData("cut off")]
    [InlineData("huge count")]
    [InlineData("negative count")]
    [InlineData("too few normals")]
    [InlineData("triangle beyond the last vertex")]
    [InlineData("half a triangle")]
    [InlineData("distant triangle beyond the last vertex")]
    [InlineData("distant submeshes cut off")]
    public void Invalid_mesh_is_rejected(string fault)
    {
        // Faults are picked by parts of their name, so one name can trigger two steps: "distant
        // submeshes cut off" adds distant submeshes and then also loses the last byte. Changes to
        // the mesh must come before Write, changes to the bytes after it.
        var mesh = Triangle();
        if (fault == "too few normals") mesh.Normals = mesh.Normals[1..];
        // With three vertices the highest valid index is 2, so 3 is just out of range.
        if (fault == "triangle beyond the last vertex") mesh.Submeshes.Add([0, 1, 3]);
        if (fault == "half a triangle") mesh.Submeshes.Add([0, 1]);
        if (fault.StartsWith("distant")) mesh.DistantSubmeshes.AddRange([[0, 1, 3], [], []]);
        var data = MeshFormat.Write(mesh);
        if (fault.EndsWith("cut off")) data = data[..^1];
        // The fourth byte is the highest one of a little-endian count: 0x7F makes it huge, while
        // 0xFF sets the sign bit and makes it negative.
        if (fault == "huge count") data[3] = 0x7F;
        if (fault == "negative count") data[3] = 0xFF;
        // Triangles are validated on a worker thread, after the mesh has been returned.
        var read = (Mesh?)Open("mesh", ("bad", "mesh", data)).Load("bad");
        // Faults with "triangle" in their name still give a mesh, but one without submeshes. The
        // others, including "distant submeshes cut off", give null.
        Assert.Equal(fault.Contains("triangle"), read != null);
        Assert.Empty(read?.Submeshes ?? []);
        Assert.Single(stage.Lines);
    }

    /// <summary>
    /// Registers a loader that ignores its input and returns a fixed shader, which is why the asset
    /// can be packed with no data. The property kinds decide how the material's JSON values are
    /// read.
    /// </summary>
    void AddWater() => stage.App.Bundles.Types.Add("water", _ => new Shader
    {
        Name = "Scene/Water",
        Properties = new Dictionary<string, ShaderProperty>
        {
            ["_Speed"] = new(ShaderPropertyKind.Float, default),
            ["_Tint"] = new(ShaderPropertyKind.Color, default),
            ["_Waves"] = new(ShaderPropertyKind.Vector, default),
            ["_MainTex"] = new(ShaderPropertyKind.Texture, default),
            ["_Foam"] = new(ShaderPropertyKind.Texture, default),
        },
    });

    [Fact]
    public void Material_sets_its_shader_properties()
    {
        AddWater();
        // The texture and the shader must be open before the material is loaded, because
        // references resolve only into open bundles.
        Open("tex/sea", ("sea", "texture", Texture()));
        Open("shader/water", ("water", "water", []));
        // A texture can be given as a plain reference or as an object with scale and offset. The
        // shader has no _Depth, so that value is skipped and logged.
        var json = """
            { "shader": "shader/water", "_Speed": 0.5, "_Tint": "#0080ff", "_Waves": [1, 2, 3, 4], "_Depth": 1,
              "_MainTex": "tex/sea", "_Foam": { "texture": "tex/sea", "scale": [2, 3], "offset": [0.5, 0] } }
            """u8.ToArray();
        var material = (Material)Open("mat/lake", ("lake", "material", json)).Load("lake")!;
        Assert.Equal(("lake", "Scene/Water"), (material.Name, material.Shader.Name));
        Assert.Equal((0.5f, new Vector4(1, 2, 3, 4)), (material.GetFloat("_Speed"), material.GetVector("_Waves")));
        Assert.Equal(new Color32(0, 128, 255), (Color32)material.GetColor("_Tint"));
        Assert.Equal("sea", material.MainTexture!.Name);
        // Reading a texture property as a vector gives its scale in x and y and its offset in z
        // and w.
        Assert.Equal(new Vector4(2, 3, 0.5f, 0), material.GetVector("_Foam"));
        Assert.Contains("_Depth", Assert.Single(stage.Lines).Text);
    }

    /// <summary>
    /// The field names match the JSON keys exactly, and the initial values show which fields the
    /// JSON left alone.
    /// </summary>
    sealed class Recipe : Asset
    {
        public string[] parts = [];
        public int count = 1;
        public Vector3 point = Vector3.One;
    }

    [Fact]
    public void Record_gets_its_asset_name_and_class_defaults()
    {
        stage.App.Bundles.Types.AddRecord<Recipe>();
        // Leaves out count, which therefore keeps its 1, and adds the unknown key "later", which
        // is ignored without a log line, unlike an unknown material property.
        var json = """{ "parts": ["米"], "point": [1, 2, 3], "later": [] }"""u8.ToArray();
        var recipe = (Recipe)Open("r", ("soup", "Recipe", json)).Load("soup")!;
        Assert.Equal(("soup", "米", 1, new Vector3(1, 2, 3)), (recipe.Name, recipe.parts[0], recipe.count, recipe.point));
        Assert.Empty(stage.Lines);
    }
}
