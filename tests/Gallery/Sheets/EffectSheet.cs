/*
 * Plays effects one after another, most of them beside a figure that performs a matching clip.
 * Build prepares the camera, ground, label and playlist; OnUpdate then calls Play whenever
 * nextTime is reached, and Play itself moves nextTime on. What belongs to one turn hangs below the
 * stage object, which Play destroys and replaces, so nothing of the previous effect stays behind.
 * Build must run before Play, which writes to the label.
 */
using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>
/// Every effect in turn, from the game's camera, with a hero who performs the skill. Arguments: the effects to show instead,
/// each optionally with the hero's yaw, as in "fx_cut_1@90".
/// </summary>
sealed class EffectSheet : Sheet
{
    const string Swordsman = "person_sword+sword_1", Caster = "person_caster+fan_1";
    const float SecondsPerEffect = 2, DefaultYaw = 150, ChestHeight = 1.15f;

    /// <summary>
    /// Keyed by effect name. Two effects may share a clip at different moments: fx_leap starts 0.1
    /// seconds into attack_2_0 and fx_leap_land 0.42 seconds into it.
    /// </summary>
    static readonly Dictionary<string, Staging> Stagings = new()
    {
        ["fx_cut_1"] = new(Swordsman, "attack_0_0", 0.12f),
        ["fx_cut_2"] = new(Swordsman, "attack_0_1", 0.12f),
        ["fx_cut_3"] = new(Swordsman, "attack_0_2", 0.12f),
        ["fx_whirl"] = new(Swordsman, "attack_1_0", 0.2f),
        ["fx_leap"] = new(Swordsman, "attack_2_0", 0.1f),
        ["fx_leap_land"] = new(Swordsman, "attack_2_0", 0.42f),
        ["fx_thrust"] = new(Swordsman, "attack_3_0", 0.27f) { Reach = 5 },
        ["fx_flame_1"] = new(Caster, "attack_4_0", 0.12f) { Reach = 7 },
        ["fx_flame_2"] = new(Caster, "attack_4_1", 0.12f) { Reach = 7 },
        ["fx_flame_3"] = new(Caster, "attack_4_2", 0.12f) { Reach = 7 },
        ["fx_fire_ring"] = new(Caster, "attack_5_0", 0.2f),
        ["fx_fire_step"] = new(Caster, "attack_6_0", 0.1f),
        ["fx_fire_burst"] = new(Caster, "attack_6_0", 0.42f),
        ["fx_fire_fall"] = new(Caster, "attack_7_0", 0.3f) { Reach = 7 },
        ["fx_charge"] = new("boar_wild", "attack_1_0", 1.12f) { Reach = 6 },
        ["fx_stamp"] = new("lion_stone", "attack_1_0", 1.2f),
        ["fx_roar"] = new("lion_stone", "attack_2_0", 1.18f) { Reach = 6 },
        ["fx_lotus"] = new(Caster),
        ["fx_heal"] = new(Swordsman),
        ["fx_levelup"] = new(Swordsman),
        ["fx_hit"] = new(Caster, "hit") { Height = ChestHeight },
        ["fx_hit_fire"] = new(Swordsman, "hit") { Height = ChestHeight },
        ["fx_buff_heal"] = new(Caster) { Height = ChestHeight },
        ["fx_buff_burn"] = new(Swordsman) { Height = ChestHeight },
        ["fx_buff_shield"] = new(Swordsman) { Height = ChestHeight },
        ["fx_morph"] = new(Caster) { Height = ChestHeight },
        ["fx_halo"] = new(Caster) { Height = 2.1f },
        ["fx_halo_crane"] = new(Swordsman) { Height = 1.8f },
        ["fx_blade_glow"] = new(Figure: null) { Height = 1 },
    };

    IReadOnlyList<string> playlist = [];
    Text label = null!;
    SceneObject? stage;
    /// <summary>
    /// Counts turns without being reset; OnUpdate wraps it to the length of the playlist.
    /// </summary>
    int next;
    float nextTime;

    public override bool IsFullScreen => true;

    /// <summary>
    /// Reads the names from the packed files, so Art.Pack must have run. Ordinal order keeps the
    /// sequence the same in every culture.
    /// </summary>
    public static IEnumerable<string> AllNames() =>
        Directory.EnumerateFiles(Path.Combine(Art.Folder, "world", "fx", "go"))
            .Select(static file => Path.GetFileNameWithoutExtension(file)).Order(StringComparer.Ordinal);

    public override void Build(Transform area)
    {
        var camera = App.World.Create("camera", Transform).Add<Camera>();
        // The browser's own cameras draw only the UI layer, so this one takes the rest. It also
        // brings the paper colour, because a full-screen sheet gets no background canvas.
        camera.Layers = Layers.Default;
        camera.Background = Palette.Paper;
        camera.FieldOfView = 48;
        camera.Transform.Position = new Vector3(0, 9, -10.7f);
        camera.Transform.LookAt(Vector3.Zero);
        AddGrass();
        label = area.PutText(new Rect(0, 0, Bounds.Width, 40), 26, "", TextAnchor.UpperCenter);
        playlist = Arguments.Count > 0 ? Arguments : [.. AllNames()];
        // The first turn waits for the textures.
        nextTime = App.Clock.Time + 1;
    }

    /// <summary>Replaces what is shown, and returns the effect.</summary>
    public SceneObject Play(string name, float yaw = DefaultYaw)
    {
        // An effect without an entry plays at once, at ground level and without a figure.
        var staging = Stagings.GetValueOrDefault(name, new Staging(Figure: null));
        stage?.DestroyNow();
        stage = App.World.Create("stage", Transform);
        label.Content = name;
        nextTime = App.Clock.Time + SecondsPerEffect;
        var effect = Art.Find<SceneObject>($"fx/go/{name}").Copy(stage.Transform);
        // A UI effect is placed in pixels, at the middle of the screen: (360, 640) on one of 720
        // by 1280. The stage then stays unturned at its origin.
        if (effect.Layer == Layers.UI)
        {
            effect.Transform.Position = new Vector3(App.Screen.Width / 2f, App.Screen.Height / 2f, 0);
        }
        else
        {
            stage.Transform.Euler = new Vector3(0, staging.Figure == null ? 0 : yaw, 0);
            // The rotation has to be set first, since Forward follows from it. Stepping back
            // centres the effect on the origin, where the camera looks: with a Reach of 7 the hero
            // stands 3.5 metres behind it and the effect ends 3.5 metres ahead.
            stage.Transform.Position = stage.Transform.Forward * (-staging.Reach / 2);
            effect.Transform.LocalPosition = new Vector3(0, staging.Height, 0);
        }
        foreach (var emitter in effect.GetAll<ParticleEmitter>())
        {
            // Adding to the emitter's own delay keeps the emitters' offsets to each other: with a
            // CastTime of 0.12, one that waits 0.1 seconds now waits 0.22. The clip starts in this
            // same call, so both count from the same moment.
            emitter.Settings = emitter.Settings with { Delay = emitter.Settings.Delay + staging.CastTime };
            emitter.Play();
        }
        if (staging.Figure != null) Figure.Create(staging.Figure, stage.Transform).Animator.Play(staging.State);
        return effect;
    }

    protected override void OnUpdate()
    {
        // Half a frame of tolerance picks the nearest frame: at 30 frames per second a turn may
        // start 1/60 second early, so a rounding error in the clock cannot delay it by a whole
        // frame.
        if (App.Clock.Time < nextTime - (App.Clock.Delta / 2)) return;
        // "fx_cut_1@90" splits into a name and a yaw of 90; a name alone gets DefaultYaw.
        var words = playlist[next++ % playlist.Count].Split('@');
        Play(words[0], words is [_, var yaw] ? float.Parse(yaw, CultureInfo.InvariantCulture) : DefaultYaw);
    }

    /// <summary>Half of the ground is pale green, so that each effect is seen on both colours of the land.</summary>
    void AddGrass()
    {
        var grass = App.World.Create("grass", Transform).Add<MeshRenderer>();
        // The edge from (-9, -12) to (30, 40) passes exactly through the origin, so the border
        // between the two colours runs under the middle of the stage.
        grass.Mesh = new Mesh { Vertices = [new(-9, 0, -12), new(30, 0, 40), new(30, 0, -12)] };
        grass.Mesh.Submeshes.Add([0, 1, 2]);
        grass.Mesh.MarkChanged();
        grass.SharedMaterial = new Material(App.RenderPipeline.Shaders.Find(ShaderLibrary.Transparent)!);
        grass.SharedMaterial.SetColor("_Color", new Color32(200, 214, 178));
        grass.SortingOrder = -10;
    }

    /// <param name="CastTime">Seconds into the state.</param>
    sealed record Staging(string? Figure, string State = "idle", float CastTime = 0)
    {
        /// <summary>Metres above the ground.</summary>
        public float Height { get; init; }

        /// <summary>Metres that the effect extends ahead; the hero steps back by half of it.</summary>
        public float Reach { get; init; }
    }
}
