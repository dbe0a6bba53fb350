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

    /// <summary>The last ray repeats the first, with the texture coordinate of a full turn.</summary>
    const int Rays = size + 1;

    const float miniDegree = 360f / size;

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
        if (target.GUID != lastUid)
        {
            lastUid = target.GUID;
            lastAlpha = 0;
        }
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

    static Mesh CreateCircle()
    {
        var uvs = RayStrip.Uvs(2 * Rays);
        for (var i = 0; i < uvs.Length; i++) uvs[i].X = (float)(i / 2) / SegmentsPerTexture;
        var ring = new Mesh
        {
            Vertices = RayStrip.Points(Rays, firstAngle: 0, miniDegree, innerRadius, outRadius),
            Uv = uvs,
            Submeshes = { RayStrip.Triangles(size, Rays) },
            Dynamic = true,
        };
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
