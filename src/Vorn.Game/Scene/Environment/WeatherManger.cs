/*
 * Turns the current map's weather list into effect and lightning settings, then plays one entry at
 * a time. OnEnterDup loads the list and makes the first draw, Update redraws when the interval has
 * passed and moves the effect with the player, and OnLeaveDup stops both. The effect object is
 * held here, while the lightning runs in SceneInfoManager.
 */
using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Draws one of the map's weathers at random, on entry and again at the map's interval.</summary>
public sealed class WeatherManger // sic
{
    const string NoEffect = "none";

    Weather[] weathers = [];
    SceneObject? fxGo;
    float lastPlayTime;

    /// <summary>Seconds between changes; 0 keeps the first weather.</summary>
    long weatherCDSec;

    public static WeatherManger Instance => Shared.Of<WeatherManger>();

    public void OnEnterDup()
    {
        if (DupTable.GetDupConfigByID(LevelManager.Instance.CurrentDupID) is not { } row) return;
        // The table holds minutes: 5 becomes 300 seconds.
        weatherCDSec = row.weatherCd * 60L;
        weathers = string.IsNullOrEmpty(row.weather) ? [] : Array.ConvertAll(row.weather.Split(','), FindWeather);
        if (weathers.Length > 0) PlayNextWeather();
    }

    public void Update()
    {
        CheckToPlayANewOne();
        UpdateFxGo();
    }

    public void OnLeaveDup()
    {
        ClearFx();
        SceneInfoManager.Instance.SetWeatherStatus(SceneWeatherStatus.off, 1);
    }

    /// <summary>
    /// Needs a non-empty list, which both callers check. The same weather may be drawn twice in a
    /// row, and its effect is then restarted.
    /// </summary>
    public void PlayNextWeather()
    {
        var index = App.Current.Random.Next(0, weathers.Length);
        SetFX(index);
        SetSceneEffect(index);
        lastPlayTime = App.Current.Clock.Time;
    }

    /// <summary>
    /// Stops the old effect first, so at most one is held. An index outside the list yields the
    /// default weather, whose null name starts nothing.
    /// </summary>
    public void SetFX(int index)
    {
        ClearFx();
        if (weathers.ElementAtOrDefault(index).EffectName is not ({ } name and not NoEffect)) return;
        fxGo = EffectManager.Instance.CreateSkillEffect(name, importantLevel: 1, delayTime: 0, runTime: -1);
    }

    /// <summary>Starts the weather's lightning, or lets the previous weather's run out.</summary>
    public void SetSceneEffect(int index)
    {
        var weather = weathers.ElementAtOrDefault(index);
        var sky = SceneInfoManager.Instance;
        if (weather.HasLightning) sky.SetWeatherStatus(SceneWeatherStatus.on, weather.LightningScale);
        else sky.SetWeatherStatus(weathers.Length > 0 ? SceneWeatherStatus.waitOff : SceneWeatherStatus.off, 1);
    }

    public void ClearFx()
    {
        if (fxGo != null) EffectManager.Instance.StopEffect(fxGo);
        fxGo = null;
    }

    public void CheckToPlayANewOne()
    {
        if (weatherCDSec != 0 && weathers.Length > 0 && App.Current.Clock.Time - lastPlayTime >= weatherCDSec) PlayNextWeather();
    }

    /// <summary>
    /// Keeps the effect on the player, or at the world's origin while there is none.
    /// </summary>
    public void UpdateFxGo()
    {
        if (fxGo.Exists()) fxGo.Transform.Position = ActorManager.Instance.Player?.Pos ?? Vector3.Zero;
    }

    /// <summary>An id that leads to no effect row still takes part in the draw, as fair weather.</summary>
    static Weather FindWeather(string idText) =>
        int.TryParse(idText, CultureInfo.InvariantCulture, out var id) && id > 0
        && DupTable.GetDupWeatherByID(id) is { } row && SceneFxTable.GetSceneFxEContByID((int)row.fx) is { } effect
            ? new Weather(effect.name, row.effects != 0, row.adjustmentEffects / 100f)
            : default;

    /// <summary>
    /// The default value means fair weather: no effect and no lightning. The scale comes from a
    /// percentage, so 150 in the table gives 1.5.
    /// </summary>
    readonly record struct Weather(string? EffectName, bool HasLightning, float LightningScale);
}
