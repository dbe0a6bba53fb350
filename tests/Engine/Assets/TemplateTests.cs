/*
 * Loads scene object templates from JSON and checks the node tree, the transforms and the
 * component members they give. Read packs the JSON as a bundle asset and returns the template,
 * which stays inactive until Copy makes an object for the scene. The constructor registers
 * Lantern, so that the JSON key of that name creates the component. Its saved members cover the
 * kinds of value a template can hold, from numbers to references to assets, nodes and other
 * components.
 */
using System.Numerics;
using System.Text;

namespace Vorn.Engine.Tests;

public sealed class TemplateTests : IDisposable
{
    readonly Stage stage = new();

    public TemplateTests() => stage.App.Bundles.Types.AddComponent<Lantern>();

    public void Dispose() => stage.Dispose();

    enum Wick
    {
        Thin,
        Thick,
    }

    /// <summary>
    /// Members are matched by their names in camel case, so "range" sets Range. Unsaved lacks the
    /// attribute, and naming it in a template is an error.
    /// </summary>
    sealed class Lantern : Component
    {
        [Saved] public float Range { get; set; }
        [Saved] public Wick Wick { get; set; }
        [Saved] public Color Tint { get; set; }
        [Saved] public Vector3 Sway { get; set; }
        [Saved] public List<string> Tags = [];
        [Saved] public DataFile? Oil { get; set; }
        [Saved] public SceneObject? Hook { get; set; }
        [Saved] public List<Lantern> Row = [];
        [Saved] public DataFile?[] Spare = [];
        public int Unsaved { get; set; }
    }

    /// <summary>
    /// The asset's name, not the bundle's id, becomes the name of the root node.
    /// </summary>
    SceneObject Read(string json)
    {
        var writer = new BundleWriter("go/lamp");
        writer.Add("lamp", "template", Encoding.UTF8.GetBytes(json));
        return (SceneObject)stage.App.Bundles.Open(writer.ToArray(), "lamp")!.Load("lamp")!;
    }

    [Fact]
    public void Template_loads_a_node_tree_with_transforms_and_components()
    {
        var oil = new BundleWriter("oil");
        oil.Add("seed", "data", default);
        // Must be open before the template is read, since the lantern refers to it.
        stage.App.Bundles.Open(oil.ToArray(), "oil");
        // A component key takes one object, or an array to add several of the same type. Node
        // paths such as "post/arm" start at the root, and "." is the root itself.
        var template = Read("""
            {
              "layer": "UI", "rect": { "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "size": [-20, 100] },
              "Lantern": [
                { "range": 2.5, "wick": "Thick", "tint": "#ff000080", "sway": [1, 2, 3], "tags": ["a"],
                  "oil": "oil#seed", "spare": ["oil", null], "hook": "post/arm" },
                { "row": ["post/arm", "."] }
              ],
              "children": [
                { "name": "post", "position": [0, 1, 0], "rotation": [0, 90, 0], "scale": 2, "tag": "wood", "active": false,
                  "children": [{ "name": "arm", "layer": "Map", "Lantern": {} }] }
              ]
            }
            """);
        Assert.Empty(stage.Lines);
        // The root is not marked inactive in the JSON; being a template is what keeps it out of
        // play.
        Assert.False(template.ActiveInHierarchy);

        var lamp = template.Copy();
        var post = lamp.Transform.Find("post")!;
        var arm = post.Find("arm")!;
        Assert.Equal("lamp(Copy1)", lamp.Name);
        // The post names no layer and takes UI from its parent, while the arm sets its own.
        Assert.Equal((Layers.UI, Layers.UI, Layers.Map), (lamp.Layer, post.Object.Layer, arm.Object.Layer));
        Assert.Equal((new Vector3(0, 1, 0), new Vector3(2)), (post.LocalPosition, post.LocalScale));
        Assert.Equal(("wood", false), (post.Object.Tag, post.Object.Active));
        // A turn of 90 degrees about y carries forward from +Z to +X, up to rounding.
        Assert.True(Vector3.UnitX.Near(post.Forward));
        var rect = lamp.Transform.Rect!;
        Assert.Equal((Vector2.UnitY, Vector2.One), (rect.AnchorMin, rect.AnchorMax));
        Assert.Equal((new Vector2(0.5f, 1), new Vector2(-20, 100)), (rect.Pivot, rect.SizeDelta));

        // The post is inactive, so the arm's lantern would be missing without this flag. The
        // root's two come first and the arm's is third.
        var lanterns = lamp.GetAll<Lantern>(includeInactive: true);
        var first = lanterns[0];
        Assert.Equal((2.5f, Wick.Thick, new Vector3(1, 2, 3), "seed"), (first.Range, first.Wick, first.Sway, first.Oil!.Name));
        Assert.Equal(new Color32(255, 0, 0, 128), (Color32)first.Tint);
        Assert.Equal(["a"], first.Tags);
        // The null entry is kept, so the positions in the array match the JSON.
        Assert.Equal([first.Oil, null], first.Spare);
        // References to nodes must lead into the copy and not back to the template.
        Assert.Same(arm.Object, first.Hook);
        // "." names the root, and the first Lantern there is used, even though the reference sits
        // on the second.
        Assert.Equal([lanterns[2], first], lanterns[1].Row);
    }

    [Theory]
    [InlineData("""{ "lantern": {}""", "lantern")]
    [InlineData("""{ "Lantern": { "unsaved": 3 }""", "unsaved")]
    [InlineData("""{ "Lantern": { "range": "far" }""", "Single")]
    [InlineData("""{ "Lantern": { "sway": [1, 2] }""", "Vector3")]
    [InlineData("""{ "Lantern": { "tint": "reddish" }""", "Color")]
    [InlineData("""{ "Lantern": { "hook": "attic" }""", "no node 'attic'")]
    [InlineData("""{ "Lantern": { "row": ["post"] }""", "no Lantern")]
    [InlineData("""{ "rect": { "width": 3 }""", "width")]
    [InlineData("""{ "scale": "big" """, "Vector3")]
    [InlineData("""{ "layer": "Cellar" """, "Layers")]
    public void Invalid_member_is_logged_and_the_rest_still_loads(string start, string expectedLog)
    {
        // The start is an object left open on purpose; this adds a child and closes it. Finding
        // the child's tag afterwards shows that reading went on past the bad member.
        var template = Read(start + """, "children": [{ "name": "post", "tag": "wood" }] }""");
        Assert.Equal("wood", template.Transform.Find("post")!.Object.Tag);
        Assert.Contains(expectedLog, Assert.Single(stage.Lines).Text);
    }
}
