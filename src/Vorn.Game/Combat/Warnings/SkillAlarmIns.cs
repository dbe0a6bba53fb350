using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// One area warning: a flat shape on the ground that fills up until the hit. The texture coordinate v is 0 on the near
/// edge and 1 on the far edge. The material receives the fill as the u offset of its main texture.
/// </summary>
/// <param name="shape">The distances are final: the manager has already enlarged them.</param>
public abstract class SkillAlarmIns(ShowAlarmRequest shape)
{
    const float MinFill = 0.001f, MaxFill = 0.999f;

    protected Vector3[] points = [];
    protected Vector2[] uvs = [];
    protected int[] indexs = []; // sic

    Mesh? mesh;

    /// <summary>Found at the first draw of each run.</summary>
    Matrix4x4? toWorld;

    /// <summary>Shared by all warnings; the renderer copies its values for each draw.</summary>
    Material? mat;

    public EAlarmType theAlarmType { get; } = shape.theAlarmType;
    public float miniDis { get; } = shape.miniDis;
    public float maxDis { get; } = shape.maxDis;
    public float width { get; } = shape.width;
    public float lastTime { get; } = shape.lastTime;
    public Vector3 pos { get; set; } = shape.pos;
    public Vector3 dir { get; set; } = shape.dir;

    /// <summary>In seconds of game time.</summary>
    public float startTime { get; private set; } = Now;

    /// <summary>Null while the warning is pooled.</summary>
    internal Actor? Caster { get; set; } = shape.caster;

    /// <summary>The strike will not come: the caster has died, been stunned or left the scene.</summary>
    internal bool IsCancelled => Caster != null && (!Caster.IsAlive() || Caster.ActData.IsDizzy);

    static float Now => App.Current.Clock.Time;

    public virtual void Reused()
    {
        startTime = Now;
        toWorld = null;
    }

    public virtual void CreateAlarm()
    {
        CreateVector3();
        CreateVectorIndex();
        CreateUV();
        SetMesh();
    }

    /// <summary>Fills <see cref="points"/>, in local space with +z forward.</summary>
    public abstract void CreateVector3();

    public abstract void CreateVectorIndex();

    public abstract void CreateUV();

    /// <summary>Draws the warning for this frame. Returns the fill, or 1 if the material is missing.</summary>
    public virtual float DrawAlarm()
    {
        if (mesh == null) CreateAlarm();
        SetMat();
        if (mat == null) return 1;
        var fill = lastTime > 0 ? Math.Clamp((Now - startTime) / lastTime, MinFill, MaxFill) : MaxFill;
        mat.SetTextureScaleOffset(Material.MainTextureName, Vector2.One, new Vector2(fill, 0));
        DrawMesh();
        return fill;
    }

    public virtual void Destroy()
    {
        mesh?.Destroy();
        mesh = null;
        mat = null;
    }

    /// <summary>Returns whether the request differs only in position and direction.</summary>
    internal bool Matches(ShowAlarmRequest other) => (theAlarmType, lastTime, width, miniDis, maxDis)
        == (other.theAlarmType, other.lastTime, other.width, other.miniDis, other.maxDis);

    /// <summary>Returns how many metres a local point is inside the left and the right edge; null if there are none.</summary>
    private protected virtual Vector2? InsideSides(Vector3 point) => null;

    protected void SetMesh()
    {
        // The second coordinates let the material outline the sides: 1 on a side, falling by 1 per metre.
        var sides = Array.ConvertAll(points, point => Vector2.One - InsideSides(point) ?? Vector2.Zero);
        mesh ??= new Mesh { Name = "warning", Vertices = points, Uv = uvs, Uv2 = sides, Submeshes = { indexs } };
        mesh.RecalculateNormals();
    }

    protected void SetMat()
    {
        if (!mat.Exists()) mat = ResourcesHelper.Load("AlarmMat") as Material;
    }

    protected void DrawMesh()
    {
        if (mesh == null || mat == null || CamManager.Instance.MainCam is not { } camera) return;
        toWorld ??= GroundSlope.Lay(points, pos, Rotation.Look(dir));
        App.Current.RenderPipeline.DrawMesh(mesh, toWorld.Value, mat, Layers.Default, camera);
    }
}
