/*
 * Loads the login scene around the origin, then hangs the camera on one of the scene's marker
 * nodes and copies the other marker's pose to the hero. Destroying the sheet clears the global
 * fog.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>The login scene, with camera and hero at its markers. An argument names another figure.</summary>
sealed class TerraceSheet : Sheet
{
    const float FieldOfView = 30;

    public override bool IsFullScreen => true;

    public override void Build(Transform area)
    {
        var view = new SceneView("login", Transform);
        // Creates the scene's objects under the root that Find searches, so it must come before
        // the marker lookups, which throw for a missing path.
        view.ShowAround(Vector3.Zero);
        view.Camera.FieldOfView = FieldOfView;
        view.Camera.Transform.SetParent(view.Find("prefab_xj/campos"), keepWorldTransform: false);
        var marker = view.Find("prefab_xj/actorpos");
        var hero = Figure.Create(Arguments is [var look, ..] ? look : "person_sword+sword_1", Transform).Transform;
        hero.Position = marker.Position;
        hero.Rotation = marker.Rotation * Rotation.FromYaw(-90);
    }

    protected override void OnDestroyed() => SceneView.Leave();
}
