using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Builds a flat ring or disc under its object, as a blob shadow or a selection circle.</summary>
public sealed class CircleShadow : Component
{
    /// <summary>The angle between two neighbouring points of a circle, in degrees.</summary>
    const float miniDegree = 15;

    const float everyPartAngle = miniDegree * MathF.PI / 180;

    /// <summary>The number of points on each circle.</summary>
    const int size = (int)(360 / miniDegree);

    /// <summary>Vertices come in groups of two neighbouring outer points and the two inner points beside them.</summary>
    const int GroupSize = 4;

    float outRadius = 1.2f, innerRadius = 0.3f;
    Mesh? mesh;
    Material? material;
    SceneObject? shadowGO;

    /// <summary>Two triangles within a group, and two that join it to the next; relative to the group's first vertex.</summary>
    static ReadOnlySpan<int> GroupTriangles => [0, 2, 1, 1, 2, 3, 1, 3, 4, 4, 3, 6];

    public static Vector3 GetVectorPointsByIndex(int index, float distance) =>
        new Vector3(MathF.Cos(index * everyPartAngle), 0, MathF.Sin(index * everyPartAngle)) * distance;

    /// <summary>Wraps an index past the last vertex back to the start.</summary>
    public static int ClampInBound(int value) => value >= 2 * size ? value - (2 * size) : value;

    /// <summary>Builds a filled disc.</summary>
    public void Init(float radius)
    {
        outRadius = radius;
        innerRadius = 0;
        CreateCircle();
    }

    /// <summary>Adds a new child object; an earlier one stays.</summary>
    public void CreateCircle()
    {
        mesh = new Mesh { Vertices = CreateVector3(), Uv = CreateUV(), Submeshes = { CreateVectorIndex() }, Dynamic = true };
        mesh.RecalculateNormals();
        material = new Material(App.RenderPipeline.Shaders.Find(ShaderLibrary.Diffuse)!);
        shadowGO = App.World.Create("CircleGO", Transform);
        shadowGO.Transform.ResetLocal();
        shadowGO.Add(new MeshRenderer { Mesh = mesh, SharedMaterial = material });
    }

    /// <summary>Destroys the latest child object.</summary>
    public void Destroy()
    {
        if (shadowGO.Exists()) shadowGO.Destroy();
        mesh?.Destroy();
        material?.Destroy();
        shadowGO = null;
        mesh = null;
        material = null;
    }

    static bool IsOuter(int vertex) => vertex % GroupSize < 2;

    /// <summary>V runs from the inner edge to the outer edge.</summary>
    static Vector2[] CreateUV() =>
        [.. Enumerable.Range(0, 2 * size).Select(static vertex => IsOuter(vertex) ? Vector2.UnitY : Vector2.Zero)];

    static int[] CreateVectorIndex()
    {
        List<int> indices = [];
        for (var first = 0; first < 2 * size; first += GroupSize)
        {
            foreach (var corner in GroupTriangles) indices.Add(ClampInBound(first + corner));
        }
        return [.. indices];
    }

    Vector3[] CreateVector3() =>
    [
        .. Enumerable.Range(0, 2 * size).Select(vertex =>
            GetVectorPointsByIndex((vertex / GroupSize * 2) + (vertex % 2), IsOuter(vertex) ? outRadius : innerRadius)),
    ];
}
