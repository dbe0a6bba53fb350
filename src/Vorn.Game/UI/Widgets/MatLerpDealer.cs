using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Animates the trailing fill of a bar material. The owner calls <see cref="Update"/> every frame.</summary>
public sealed class MatLerpDealer(Material? mat)
{
    internal const string Property = "_Float3";

    /// <summary>Lerp rate per second.</summary>
    const float LerpRate = 5;

    const float SnapDistance = 0.01f;

    Material? material = mat;
    bool isBloodMinus;
    float fromValue, toValue;

    public void SetMaterial(Material? mat) => material = mat;

    public void ChangeTarget(float fromValue, float toValue)
    {
        this.fromValue = fromValue;
        this.toValue = toValue;
        isBloodMinus = true;
    }

    /// <summary>Eases towards a lower target, but jumps to a higher target immediately.</summary>
    public void Update()
    {
        if (!isBloodMinus || material == null) return;
        if (toValue <= fromValue) fromValue = Vectors.Lerp(fromValue, toValue, App.Current.Clock.Delta * LerpRate);
        if (toValue > fromValue || fromValue - toValue < SnapDistance)
        {
            fromValue = toValue;
            isBloodMinus = false;
        }
        material.SetFloat(Property, fromValue);
    }

    internal void Stop() => isBloodMinus = false;
}
