namespace Vorn.Core;

/// <summary>Stand-in: the weather.</summary>
public sealed class WeatherManger // sic
{
    public static WeatherManger Instance => Shared.Of<WeatherManger>();

    public void OnEnterDup() { }

    public void Update() { }

    public void OnLeaveDup() { }
}
