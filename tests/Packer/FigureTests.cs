/*
 * Packs a small doll written as source text and checks the resulting bundles, postures and error
 * messages. Tests of the packer start from the sources that the constructor writes, replace or add
 * some, call Pack and read the output through a BundleLoader. Tests of movement need no packing:
 * ReadClip parses clip text against the shared rig, and the test then samples the clip or plays it
 * through LooseBones. xUnit makes a new instance for each test case, so changes to the workspace
 * do not reach another case.
 */
using System.Numerics;
using System.Text;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing.Tests;

public sealed class FigureTests : IDisposable
{
    /// <summary>
    /// A bone whose name ends in R also gets a twin ending in L with x negated, so footR at .1 .1 0
    /// implies footL at -.1 .1 0. The words "right left" name the objects of the two feet in the
    /// packed template, while clips and rig.Find keep using footR and footL. The skirt line yields
    /// further bones, among them skirt0, hem0 and hem4.
    /// </summary>
    const string Skeleton = """
        bone hip 0 1 0
        bone legR hip .1 .95 0
        bone shinR legR .1 .5 0
        bone footR shinR .1 .1 0 as right left
        bone tail hip 0 1 -.2 tip 0 .6 -.2 lag .1
        leg footR 0 0 1
        skirt hip 1 .12 .55 .2 .2 .25
        shadow .4 .4
        """;

    const string Figure = """
        part doll0
          tube mirror
            .1 .9 0 .05 #ff0000 legR | .1 .1 0 .05 shinR
        """;

    const string Idle = "clip idle 1\n  key 0\n";

    readonly PackWorkspace workspace = new();
    readonly Rig rig = RigSyntax.Read(TextSource("doll.skeleton", Skeleton));

    public FigureTests()
    {
        // These four sources must pack without a problem, because an error case replaces or adds
        // one file and then expects exactly one problem.
        workspace.Write("shader/character.shader", "like Diffuse");
        workspace.Write("actor/doll/doll.skeleton", Skeleton);
        workspace.Write("actor/doll/doll.figure", Figure);
        workspace.Write("actor/doll/doll.clips", Idle);
    }

    public void Dispose() => workspace.Dispose();

    [Fact]
    public void Segments_of_a_curved_tube_meet_without_a_gap()
    {
        Vector3[] centers = [Vector3.Zero, Vector3.UnitY, new(0.3f, 1.2f, 0.5f), new(1, 1.2f, 0)];
        var tube = new Tube([.. centers.Select(static center => new Ring(center, new Vector2(0.2f), default))]);
        var vertices = tube.Build().Vertices;
        // A row goes once round the tube and has one vertex more than it has sides. Neighbouring
        // segments do not share rows, so four rings give three full segments of Steps + 1 rows.
        var (row, segment) = (tube.Sides + 1, (tube.Sides + 1) * (tube.Steps + 1));
        Assert.Equal(3 * segment, vertices.Count);
        // The last row of a segment starts at segment - row and the first row of the next one at
        // segment, so i and i + row are the two vertices that must coincide at a joint. The second
        // range does the same one segment later.
        Assert.All(Enumerable.Range(segment - row, row).Concat(Enumerable.Range((2 * segment) - row, row)),
            i => Assert.Equal(0, Vector3.Distance(vertices[i].Position, vertices[i + row].Position), 1e-6f));
    }

    [Fact]
    public void Bone_template_loads_with_its_blot_from_one_bundle()
    {
        Assert.Empty(workspace.Pack().Problems);
        using var loader = new BundleLoader(workspace.Output);
        var template = Load<SceneObject>(loader, "actor/go/bone_doll");

        Assert.Equal("bone_doll", template.Name);
        var bones = template.Get<Skeleton>()!.Bones;
        // A twin directly follows its bone, and a parent comes before its children. Index 6 is
        // therefore the left foot, expected at x = -0.1.
        Assert.Equal(["hip", "legR", "legL", "shinR", "shinL", "right", "left"], bones[..7].Select(bone => bone.Object.Name));
        AssertNear(new Vector3(-0.1f, 0.1f, 0), bones[6].Position);
        var blot = template.Transform.Find("shadow")!.Object.Get<MeshRenderer>()!;
        Assert.NotNull(blot.Mesh);
        Assert.NotNull(blot.SharedMaterial);
        Assert.Empty(loader.Lines);
    }

    [Fact]
    public void Records_list_everything_that_an_animator_part_or_prop_needs()
    {
        workspace.Write("actor/arms.props", "prop stick\n  tube\n    0 0 0 .1 | 0 0 1 .1");
        Assert.Empty(workspace.Pack().Problems);
        using var loader = new BundleLoader(workspace.Output);

        var animator = Load<AnimatorAndDependRes>(loader, "actor/animatorref/atrl_charactor_doll");
        // Opens just the clip bundles that the record names, so one left out of it would be
        // missing when the controller's clip is read below.
        OpenAll(animator.aniClipArray);
        Assert.Equal(1, Load<AnimatorController>(loader, $"actor/animator/{animator.Name}").DefaultState!.Clip!.Length);

        var part = Load<PartAsset>(loader, "actor/part/part_doll0");
        var material = Load<MatAndDependRes>(loader, $"actor/matref/{part.matName}");
        Assert.Equal(["shader/character.bndl"], material.shaderArray!);
        OpenAll(material.shaderArray);
        Assert.Equal("doll0", Load<Material>(loader, $"actor/mat/{material.Name}").Name);
        var mesh = Load<Mesh>(loader, $"actor/mesh/{part.meshName}");
        // The mirrored tube has a copy on either side of x = 0. Bones 1 and 2 are legR and legL,
        // by the order that the template test checks.
        Assert.All(mesh.Vertices.Zip(mesh.Weights), pair => Assert.Equal(pair.First.X > 0 ? 1 : 2, pair.Second.Bone0));

        var prop = Load<PropAsset>(loader, "actor/goref/stick").prefabAndDependRes;
        OpenAll([.. prop.meshPath!, .. prop.materialPath!]);
        // The recorded path includes the bundle's extension, which Load appends itself, so it is
        // cut off first.
        Assert.NotNull(Load<SceneObject>(loader, Path.ChangeExtension(prop.prefabPath, null)).Get<MeshRenderer>()!.Mesh);
        Assert.Empty(loader.Lines);

        void OpenAll(string[]? paths) => Array.ForEach(paths!, path => loader.Open(path));
    }

    [Theory]
    [InlineData("0 1 0 .1 #ff0000 hip | 0 1.5 0 .1 | 0 2 0 .1", "1 2")]
    [InlineData("0 1 0 .1 #ff0000 hip | 0 1.5 0 .13 | 0 2 0 .1", "1 1.5 2")]
    [InlineData("0 1 0 .1 #ff0000 hip | 0 1.5 0 .1 #0000ff | 0 2 0 .1", "1 1.5 2")]
    [InlineData("0 1 0 .1 #ff0000 hip | 0 1.5 0 .1 tail | 0 2 0 .1 hip", "1 1.5 2")]
    public void Distant_figure_keeps_the_rings_that_shape_colour_or_bend_it(string rings, string expected)
    {
        // The rings lie at y = 1, 1.5 and 2. If the middle one has the same radius, colour and
        // bone as the others, it adds nothing and is dropped, which leaves "1 2". A radius of .13,
        // another colour or the bone tail keeps it.
        workspace.Write("actor/doll/doll.figure", $"part doll0\n  tube sides 24 steps 1\n    {rings}");
        Assert.Empty(workspace.Pack().Problems);
        using var loader = new BundleLoader(workspace.Output);
        var mesh = Load<Mesh>(loader, "actor/mesh/doll0");
        // Indices repeat a vertex for neighbouring triangles, and vertices can share a position,
        // so Distinct leaves one entry per position.
        var corners = Assert.Single(mesh.DistantSubmeshes).Select(index => mesh.Vertices[index]).Distinct().ToList();
        Assert.Equal(expected, string.Join(' ', corners.Select(static corner => corner.Y).Distinct().Order()));
        // The tube has 24 sides near by; from a distance, 6 to 12 corners per ring must be left.
        Assert.InRange(corners.Count(static corner => corner.Y == 1), 6, 12);
    }

    /// <summary>The game draws the parts of a figure in the first one's material if their textures don't differ.</summary>
    [Fact]
    public void Plain_part_carries_the_texture_of_the_painted_ones()
    {
        workspace.Write("actor/tex/face.svg", PackWorkspace.Svg(4, 4));
        // The texture is named by doll1, in another figure file of the same folder, yet the record
        // checked below is that of the plain doll0.
        workspace.Write("actor/doll/head.figure", "part doll1 texture face\n  tube\n    0 1 0 .1 hip | 0 2 0 .1");
        Assert.Empty(workspace.Pack().Problems);
        using var loader = new BundleLoader(workspace.Output);
        Assert.Equal(["actor/tex/face.bndl"], Load<MatAndDependRes>(loader, "actor/matref/doll0").textureArray!);
    }

    [Theory]
    [InlineData("doll.skeleton", "bone hip 0 1 0\nbone arm chest 0 1 0", "2:10: The skeleton 'doll' has no bone 'chest'.")]
    [InlineData("doll.skeleton", "bone hip 0 1 0\nleg hip 0 0 1", "2:5: A limb needs two bones")]
    [InlineData("doll.figure", "part doll2", "1:6: A part's name must contain 'doll' and end in 0")]
    [InlineData("doll.figure", "shape a\n  use a\npart doll0\n  use a", "2:7: The shape 'a' uses itself.")]
    [InlineData("doll.figure", "part doll0 texture face", "1:20: There is no 'actor/tex/face.svg'.")]
    [InlineData("doll.clips", "clip run 1\n  key 0", "This skeleton needs a clip 'idle'.")]
    [InlineData("doll.clips", "clip idle 1\n  key .5", "1:1: A clip needs a key at 0.")]
    [InlineData("doll.clips", Idle + "  key 2", "3:7: This key is after the end of the clip.")]
    [InlineData("doll.clips", Idle + "  key 1 bow", "3:9: There is no pose 'bow'.")]
    [InlineData("doll.clips", Idle + "    tail at 0 0 0", "3:5: 'tail' is not the end of an arm or leg.")]
    [InlineData("../stray.clips", Idle, "This folder needs exactly one skeleton.")]
    public void Wrong_source_is_reported_with_its_position(string file, string text, string expected)
    {
        workspace.Write($"actor/doll/{file}", text);
        Assert.Contains(expected, Assert.Single(workspace.Pack().Problems).ToString(), StringComparison.Ordinal);
    }

    [Fact]
    public void Planted_feet_stay_put_while_the_hips_move()
    {
        var clip = ReadClip("clip c 1\n  key 0\n  key 1\n    move .1 -.3 .1 | hip turn 20 30 0");
        foreach (var time in new[] { 0.3f, 0.6f, 1 })
        {
            // The hips travel by .1 -.3 .1 between the keys, but the clip never mentions the foot,
            // so it must stay at its rest position at times between the keys too.
            var joints = clip.Sample(time).Joints;
            AssertNear(new Vector3(0.1f, 0.1f, 0), joints[Bone("footR")]);
            Assert.True(joints[Bone("shinR")].Z > 0.1f, "The knee bends forwards.");
        }
    }

    [Fact]
    public void Stepping_foot_rests_on_the_ground_while_the_figure_moves_at_the_clips_speed()
    {
        var clip = ReadClip("clip c .6 loop speed 5\n  step footR phase .5 stance .25 lift .3\n  key 0\n    move 0 -.12 0");
        // In a clip of .6 s, phase .5 and stance .25 give a start at 0.3 s and a length of 0.15 s,
        // so the four times compared here fall within the stance. At 0.05 s the foot is in the
        // air.
        foreach (var time in new[] { 0.34f, 0.39f, 0.44f }) AssertNear(OverGround(0.31f), OverGround(time));
        Assert.True(OverGround(0.05f).Y > 0.3f);

        // Adds the way that the figure has covered at speed 5. From 0.31 s to 0.44 s that is 0.65,
        // so the joint must slide back by as much within the clip for the foot to rest.
        Vector3 OverGround(float time) => clip.Sample(time).Joints[Bone("footR")] + new Vector3(0, 0, 5 * time);
    }

    [Fact]
    public void Mirrored_key_swaps_the_sides()
    {
        var clip = ReadClip("""
            clip c 1
              key 0
                move .1 -.1 0 | hip turn 10 20 30 | legR to 1 -1 .5 40 | shinR bend 50 0 0 | footL at -.2 .2 .1 -1 0 1
              key 1 mirror
            """);
        // The second key has no changes of its own: its posture is the first key's, mirrored.
        var (posture, mirrored) = (clip.Keys[0].Posture, clip.Keys[1].Posture);
        for (var bone = 0; bone <= Bone("tail"); bone++)
        {
            // The mirror image of a joint is found at the bone's twin, so footR of the first key
            // is compared with footL of the second. The hip has to be its own twin for this to
            // hold.
            AssertNear(Mirror.Of(posture.Joints[bone]), mirrored.Joints[rig.Twin(bone)]);
        }
    }

    [Fact]
    public void Change_to_both_sides_is_mirrored_on_the_twin_only()
    {
        var posture = ReadClip("clip c 1\n  key 0\n    move .05 -.2 0 | both footR at .3 .1 .2").Sample(0);

        AssertNear(new Vector3(0.3f, 0.1f, 0.2f), posture.Joints[Bone("footR")]);
        AssertNear(new Vector3(-0.3f, 0.1f, 0.2f), posture.Joints[Bone("footL")]);
        // The hip moves from 0 1 0 by .05 -.2 0. Its x stays at .05, which shows that "both"
        // mirrors the change to the foot and not the whole posture.
        AssertNear(new Vector3(0.05f, 0.8f, 0), posture.Joints[0]);
    }

    [Fact]
    public void Variant_repeats_a_clip_from_another_pose()
    {
        var clip = ReadClip("""
            variant c nod stand sit
            pose stand
            pose sit
              move 0 -.4 0
            clip nod 1
              key 0 stand
              key 1
                hip turn 20 0 0
            """);
        // The variant c is the clip nod with the pose sit in place of stand. Sitting lowers the
        // hip from 1 to 0.6, and the second key, which names no pose, inherits that and adds its
        // own turn.
        Assert.Equal(0.6f, clip.Sample(1).Joints[0].Y, 0.001f);
        AssertNear(new Vector3(20, 0, 0), clip.Sample(1).Rotations[0].ToEuler());
    }

    [Fact]
    public void Loose_bone_trails_its_parent_and_a_loop_closes()
    {
        var postures = new LooseBones(ReadClip("clip c 1 loop\n  key 0\n    wind 0 0 -.3\n  key .5\n    move .4 0 0")).Play(60);
        // The hips move towards +x until frame 30 and back until frame 60. At frame 15 the tail
        // therefore lags towards -x, and at frame 45 towards +x.
        Assert.True(TailDirection(15).X < -0.15f);
        Assert.True(TailDirection(45).X > 0.15f);
        AssertNear(TailDirection(0), TailDirection(60));

        // The tail hangs straight down at rest, so turning -y by its rotation gives its direction,
        // with x = 0 when it does not swing.
        Vector3 TailDirection(int frame) => postures[frame].Rotations[Bone("tail")].Rotate(-Vector3.UnitY);
    }

    [Theory]
    [InlineData(40)]
    [InlineData(85)]
    [InlineData(110)]
    public void Raised_knee_lifts_the_front_of_the_skirt_but_not_its_back(int degrees)
    {
        var posture = new LooseBones(ReadClip($"clip c 1\n  key 0\n    legR turn -{degrees} 0 0 | shinR turn 0 0 0")).Play(60)[0];
        var (hinge, knee) = (posture.Joints[Bone("skirt0")], posture.Joints[Bone("shinR")]);
        // For a panel that hangs straight down, (0, -1, 0) x (1, 0, 0) = (0, 0, 1), so this normal
        // points forwards, out of the skirt, and turns with the panel.
        var outside = Vector3.Cross(posture.Joints[Bone("hem0")] - hinge, Vector3.UnitX).Normalized();
        // The dot product is the distance from the knee to the panel's plane, positive while the
        // knee is inside. The lower limit keeps the leg from poking through, the upper one keeps
        // the skirt from flying far ahead of it.
        Assert.InRange(Vector3.Dot(hinge - knee, outside), 0.06f, 0.2f);
        AssertNear(rig.Bones[Bone("hem4")].Position, posture.Joints[Bone("hem4")]);
    }

    static Source TextSource(string path, string text) =>
        Source.Emitted(path, new Source(path, path), () => Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// Takes the first asset of the bundle; the cast fails the test if it has another type.
    /// </summary>
    static T Load<T>(BundleLoader loader, string id) where T : EngineObject => (T)loader.Open($"{id}.bndl").LoadAll()[0];

    static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.003f, $"Expected {expected}, found {actual}.");

    int Bone(string name) => rig.Find(name)!.Value;

    /// <summary>
    /// Returns the clip named c, so the text must define a clip or variant of that name.
    /// </summary>
    Clip ReadClip(string text) => new ClipSyntax(rig).Read([TextSource("doll.clips", text)])["c"];
}
