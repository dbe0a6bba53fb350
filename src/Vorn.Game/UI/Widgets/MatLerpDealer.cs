using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The share of a bar that follows the one which it really shows. Whoever has one updates it once a frame.</summary>
public sealed class MatLerpDealer(Material? mat)
{
    internal const string Property = "_Float3";

    /// <summary>How much of the way it goes in a second.</summary>
    const float Pace = 5;

    const float NearEnough = 0.01f;

    Material? material = mat;
    bool isBloodMinus;
    float fromValue, toValue;

    public void SetMaterial(Material? mat) => material = mat;

    public void ChangeTarget(float fromValue, float toValue) =>
        (this.fromValue, this.toValue, isBloodMinus) = (fromValue, toValue, true);

    /// <summary>It falls slowly, and rises at once.</summary>
    public void Update()
    {
        if (!isBloodMinus || material == null) return;
        if (toValue <= fromValue) fromValue = Vectors.Lerp(fromValue, toValue, App.Current.Clock.Delta * Pace);
        if (toValue > fromValue || fromValue - toValue < NearEnough) (fromValue, isBloodMinus) = (toValue, false);
        material.SetFloat(Property, fromValue);
    }

    internal void Stop() => isBloodMinus = false;
}
