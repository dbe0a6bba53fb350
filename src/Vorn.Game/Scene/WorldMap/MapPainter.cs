using System.Numerics;
using Vorn.Engine;
using Vorn.Scene;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Draws a scene's areas and markers for a map camera, one frame at a time and without scene objects.</summary>
sealed class MapPainter
{
    /// <summary>The distance between the dots of the travel path, as a fraction of the camera's size.</summary>
    const float DotGap = 0.035f;

    readonly MapMaterial walkableMeshMat = new("Map/bg/mapMat"), notWalkableMeshMat = new("Map/bg/notWalkableMapMat");
    readonly MapMaterial playerMat = new("Map/content/playerdirMat"), targetMat = new("Map/content/enemyMat");
    readonly MapMaterial jumpPointMat = new("Map/content/jumppointMat"), bossMat = new("Map/content/bossMat");
    readonly MapMaterial canTakeTaskMat = new("Map/content/canTakeTaskMat"), finishTaskMat = new("Map/content/finishTaskMat");
    Mesh? walkableMesh, notWalkableMesh, commonMesh;

    /// <summary>Markers are drawn at fixed depths below this height; a shallower marker covers a deeper marker.</summary>
    float mapHeight;

    /// <summary>The camera of the running <see cref="Draw"/>.</summary>
    Camera camera = null!;

    public void Load(MapVO map)
    {
        MapMaterial[] materials =
            [walkableMeshMat, notWalkableMeshMat, playerMat, targetMat, jumpPointMat, bossMat, canTakeTaskMat, finishTaskMat];
        foreach (var material in materials) material.Load();
        walkableMesh?.Destroy();
        notWalkableMesh?.Destroy();
        walkableMesh = CreateMesh(map.walkableMeshPointArray ?? [], map.walkablePointIndex ?? []);
        notWalkableMesh = CreateMesh(map.notWalkableMeshPointArray ?? [], map.notWalkablePointIndex ?? []);
        commonMesh ??= CreateDetailMesh();
        mapHeight = map.mapCamPos.Y - 0.4f;
    }

    /// <param name="mapYaw">In degrees.</param>
    public void Draw(Camera mapCamera, bool isBig, float mapYaw)
    {
        camera = mapCamera;
        var (scale, upright) = (isBig ? 0.025f : 0.1f, mapYaw + 90);
        if (ActorManager.Instance.Player is { Trans: { } body } player)
        {
            DrawDetailMesh(player.Pos, depth: 2, body.Euler.Y - 45, scale, playerMat);
            if (isBig) DrawNavLine(player);
            else DrawRealtimeEnemy(upright, scale);
        }
        DrawJumpPoint(2 * scale);
        DrawTasks(TaskManager.Instance.GetAcceptableTask(), upright, scale, canTakeTaskMat);
        DrawTasks(TaskManager.Instance.GetFinishedTask(), upright, scale, finishTaskMat);
        DrawMesh(notWalkableMesh, Matrix4x4.CreateTranslation(Vector3.UnitY), notWalkableMeshMat);
        DrawMesh(walkableMesh, Matrix4x4.CreateTranslation(Vector3.UnitY), walkableMeshMat);
    }

    static Mesh CreateMesh(Vector3[] points, int[] triangles) => new()
    {
        Vertices = points,
        Uv = [.. Enumerable.Repeat(new Vector2(0.5f), points.Length)],
        Submeshes = { triangles },
    };

    /// <summary>A square of 2 by 2 that lies flat, with the top of its texture towards -x.</summary>
    static Mesh CreateDetailMesh() => new()
    {
        Vertices = [new(1, 0, 1), new(1, 0, -1), new(-1, 0, -1), new(-1, 0, 1)],
        Uv = [new(1, 0), new(0, 0), new(0, 1), new(1, 1)],
        Submeshes = { new[] { 1, 3, 0, 1, 2, 3 } },
    };

    void DrawRealtimeEnemy(float upright, float scale)
    {
        foreach (var actor in ActorManager.Instance.GetActorsByType(EActorType.Monster))
        {
            if (actor is not { IsDead: false, IsUnderPlayControl: false, ActData: OnLineMonsterData monster }) continue;
            var isBoss = monster.IsBoss();
            DrawDetailMesh(actor.Pos, depth: 3, isBoss ? upright : 0, scale, isBoss ? bossMat : targetMat);
        }
    }

    void DrawJumpPoint(float scale)
    {
        if (DupDataManager.Instance.GetAllTransferPoint() is not { } points) return;
        foreach (var point in points) DrawDetailMesh(point, depth: 1, 0, scale, jumpPointMat);
    }

    void DrawTasks(List<TaskItem> tasks, float upright, float scale, MapMaterial material)
    {
        foreach (var task in tasks)
        {
            if (task.mapId != LevelManager.Instance.CurrentDupID) continue;
            DrawDetailMesh(task.taskPos, depth: 1, upright, scale, material);
        }
    }

    void DrawNavLine(Actor player)
    {
        if (player.NavAgent?.Path is not { Count: > 0 } path) return;
        var (from, isFirst) = (player.Pos, true);
        foreach (var corner in path)
        {
            DrawLine(from.Horizontal(), corner.Horizontal(), addLerpPoint: !isFirst);
            from = corner;
            isFirst = false;
        }
        DrawDetailMesh(from, depth: 4, 0, 0.04f, targetMat);
    }

    /// <summary>Draws pulsing dots from the end of the segment backwards, so that they don't move as the player walks.</summary>
    /// <param name="addLerpPoint">Adds a dot to the gap that is left at the start.</param>
    void DrawLine(Vector3 pointA, Vector3 pointB, bool addLerpPoint)
    {
        var gap = camera.HalfHeight * DotGap;
        if (gap <= 0) return;
        var count = (int)(Vector3.Distance(pointA, pointB) / gap);
        var dot = pointB;
        DrawDot(dot, 0);
        for (var i = 1; i < count; i++) DrawDot(dot = pointB - ((pointB - pointA).Normalized() * i * gap), i);
        if (addLerpPoint && count > 0 && Vector3.Distance(dot, pointA) > gap * 0.05f) DrawDot((dot + pointA) / 2, count - 1);
    }

    void DrawDot(Vector3 position, int index)
    {
        var pulse = MathF.Sin(((index * 0.3f) + (App.Current.Clock.Time * 3)) % MathF.PI);
        DrawDetailMesh(position, depth: 5, 0, ((pulse * 0.35f) + 0.65f) * 0.02f, targetMat);
    }

    /// <param name="scalePercent">Half the marker's edge, as a fraction of the view's height.</param>
    void DrawDetailMesh(Vector3 position, float depth, float yaw, float scalePercent, MapMaterial material)
    {
        var offset = Vector3.Abs(position - camera.Transform.Position);
        if (Math.Max(offset.X, offset.Z) > 1.4f * camera.HalfHeight) return;
        var toWorld = Matrix4x4.CreateScale(scalePercent * 2 * camera.HalfHeight)
            * Matrix4x4.CreateRotationY(float.DegreesToRadians(yaw))
            * Matrix4x4.CreateTranslation(position with { Y = mapHeight - depth });
        DrawMesh(commonMesh, toWorld, material);
    }

    void DrawMesh(Mesh? mesh, in Matrix4x4 toWorld, MapMaterial material)
    {
        if (mesh != null && material.Value is { } loaded)
            App.Current.RenderPipeline.DrawMesh(mesh, toWorld, loaded, Layers.Map, camera);
    }

    /// <summary>A material of the preloaded bundle. A change of language destroys it, so it is reloaded then.</summary>
    sealed class MapMaterial(string path)
    {
        Material? material;

        /// <summary>Null if the asset is missing.</summary>
        public Material? Value
        {
            get
            {
                if (material != null) Load();
                return material;
            }
        }

        public void Load()
        {
            if (!material.Exists()) material = ResourcesHelper.Load(path) as Material;
        }
    }
}
