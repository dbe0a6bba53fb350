/*
 * Compares vectors by distance, so tests tolerate rounding. The two-dimensional overload sets Z to
 * zero and uses the same check.
 */
using System.Numerics;

namespace Vorn.Engine.Tests;

static class VectorAssert
{
    public static void Near(Vector3 expected, Vector3 actual, float tolerance = 0.001f) =>
        Assert.True(Vector3.Distance(expected, actual) < tolerance, $"Expected {expected}, found {actual}.");

    public static void Near(Vector2 expected, Vector2 actual) => Near(new Vector3(expected, 0), new Vector3(actual, 0));
}
