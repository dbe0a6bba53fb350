using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Draws the turning ring under the current target. The ring is visible only in frames in which it is drawn.</summary>
public sealed class SelectTargetDrawer
{
    /// <summary>The number of segments.</summary>
    const int size = 48;

    /// <summary>In units of the actor's radius.</summary>
    const float outRadius = 1.15f, innerRadius = 0.85f;

    /// <summary>Vertices on each edge. The last repeats the first, with the texture coordinate of a full turn.</summary>
    const int EdgePoints = size + 1;

    const int SegmentsPerTexture = 12;

    /// <summary>Metres above the actor's position.</summary>
    const float Lift = 0.1f;

    /// <summary>Alpha per second, and the alpha from which the fade jumps to 1.</summary>
    const float FadeSpeed = 1.5f, FadeEnd = 0.95f;

    /// <summary>Values of the material's "_Type".</summary>
    const float NpcType = 0, PlayerType = 1, MonsterType = 2;

    readonly App app = App.Current;
    Mesh? mesh;
    Material? mat;
    float lastOffset, lastAlpha;
    uint? lastUid;

    /// <summary>Builds the mesh and finds the material, once.</summary>
    public void ResetData()
    {
        if (mesh != null) return;
        mesh = CreateCircle();
        mat = LoadMaterial();
    }

    public void DrawTarget(Actor? actor)
    {
        // A change of language reloads the preloaded assets.
        if (mat != null && !mat.Exists()) mat = LoadMaterial();
        if (actor == null || mat == null || mesh == null) return;
        if (ActorManager.Instance.GetActorByUID(actor.GUID) is not { } target) return;
        if (CamManager.Instance.MainCam is not { Enabled: true } camera) return;

        if (TypeOf(target) is { } type) mat.SetFloat("_Type", type);
        if (target.GUID != lastUid) (lastUid, lastAlpha) = (target.GUID, 0);
        SetOffset();
        SetColor();
        var toWorld = Matrix4x4.CreateScale(target.ActData.Radius) with { Translation = target.Pos + (Vector3.UnitY * Lift) };
        app.RenderPipeline.DrawMesh(mesh, toWorld, mat, Layers.Default, camera);
    }

    /// <summary>Scrolls the texture by one width a second.</summary>
    public void SetOffset()
    {
        lastOffset = (lastOffset + app.Clock.Delta) % 1;
        mat?.SetTextureScaleOffset(Material.MainTextureName, Vector2.One, new Vector2(lastOffset, 0));
    }

    /// <summary>Advances the fade-in.</summary>
    public void SetColor()
    {
        lastAlpha = lastAlpha < FadeEnd ? Math.Min(lastAlpha + (FadeSpeed * app.Clock.Delta), 1) : 1;
        mat?.SetColor("_MainColor", new Color(1, 1, 1, lastAlpha));
    }

    internal void Destroy() => mesh?.Destroy();

    /// <summary>Builds the unit ring: the outer edge's vertices, then the inner edge's.</summary>
    internal static Mesh CreateCircle()
    {
        var points = new Vector3[2 * EdgePoints];
        var uvs = new Vector2[2 * EdgePoints];
        var indices = new List<int>(6 * EdgePoints);
        for (var outer = 0; outer < EdgePoints; outer++)
        {
            var (inner, next) = (outer + EdgePoints, (outer + 1) % EdgePoints);
            var (sin, cos) = float.SinCosPi(2f * outer / size);
            var u = (float)outer / SegmentsPerTexture;
            (points[outer], uvs[outer]) = (new Vector3(cos, 0, sin) * outRadius, new Vector2(u, 1));
            (points[inner], uvs[inner]) = (new Vector3(cos, 0, sin) * innerRadius, new Vector2(u, 0));
            indices.AddRange(outer, inner, next, next, inner, next + EdgePoints);
        }
        var ring = new Mesh { Vertices = points, Uv = uvs, Dynamic = true, Submeshes = { indices.ToArray() } };
        ring.RecalculateNormals();
        ring.MarkChanged();
        return ring;
    }

    static Material? LoadMaterial() => ResourcesHelper.Load("SelectedMat") is Material loaded && loaded.Exists() ? loaded : null;

    static float? TypeOf(Actor actor) => actor.ActData.ActorType switch
    {
        EActorType.Npc => NpcType,
        EActorType.OnLinePlayer => PlayerType,
        EActorType.Monster => MonsterType,
        _ => null,
    };
}
