/*
 * Holds a scene's light, fog and view settings, which keep their defaults until a statement
 * replaces them. SceneLayout offers Read the statements that the terrain did not take, and those
 * refused here go on to placement. Words are consumed from left to right, so the order of the
 * reads in each case is the syntax.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>The light, fog and view radii of a scene.</summary>
sealed class SceneEnvironment
{
    public Color FogColor { get; private set; } = Color.White;
    public float FogStart { get; private set; } = 17;
    public float FogDamping { get; private set; }

    /// <summary>The light around the player.</summary>
    public Color FollowColor { get; private set; } = Color.White;
    public float FollowEnd { get; private set; }
    public float FollowDamping { get; private set; }

    public Color LightColor { get; private set; } = Color.White;

    /// <summary>The unit vector from the ground to the light.</summary>
    public Vector3 ToLight { get; private set; } = Vector3.UnitY;

    /// <summary>
    /// Negated because the light shines from its source down to the ground, against ToLight.
    /// </summary>
    public Quaternion LightRotation => Rotation.Look(-ToLight);

    public float NearbyView { get; private set; } = 20;
    public float DistantView { get; private set; } = 45;

    /// <summary>Returns false if the statement is not about the environment.</summary>
    public bool Read(Statement statement, Palette palette)
    {
        var words = statement.Arguments();
        switch (statement.Keyword)
        {
            case "fog":
                FogColor = words.Color(palette);
                FogStart = words.Number();
                FogDamping = words.Number();
                break;
            case "glow":
                FollowColor = words.Color(palette);
                FollowEnd = words.Number();
                FollowDamping = words.Number();
                break;
            case "light":
                LightColor = words.Color(palette);
                ToLight = words.Vector3().Normalized();
                // With a unit vector, Y is the sine of the elevation, so 0.2 is about 11.5
                // degrees. ShadowBaker divides by Y; at this limit a shadow is about 4.9 times as
                // long as its caster is high.
                if (ToLight.Y < 0.2f) throw statement.Error("The light must come from above.");
                break;
            case "view":
                NearbyView = words.Number();
                DistantView = words.Number();
                if (NearbyView <= 0 || DistantView < NearbyView) throw words.Error("Expected a near and a larger far radius.");
                break;
            default: return false;
        }
        // Reached only by recognised keywords, so surplus words are rejected in one place.
        words.ExpectEnd();
        return true;
    }
}
