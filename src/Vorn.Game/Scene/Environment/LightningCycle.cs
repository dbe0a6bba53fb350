namespace Vorn.Core;

public enum SceneWeatherStatus
{
    off,
    on,

    /// <summary>Runs on until the sky is dark, so that a flash is never cut off.</summary>
    waitOff,
}

/// <summary>A long dark stage followed by four flashes, over and over. It counts frames, not seconds.</summary>
sealed class LightningCycle
{
    SceneWeatherStatus weatherStatus;
    int lightningFrame;
    float lightningScale = 1;

    /// <summary>1 for each stage that is a flash.</summary>
    static ReadOnlySpan<int> LIGHTNING_STAGE_ARRAY => [0, 1, 1, 1, 1];

    /// <summary>The frame at which each stage ends.</summary>
    static ReadOnlySpan<int> LIGHTNING_STAGE_FRAME => [300, 325, 350, 375, 460];

    public void Set(SceneWeatherStatus status, float scale)
    {
        weatherStatus = status;
        lightningScale = scale;
    }

    /// <summary>Advances by one frame. Returns the sky's new brightness, or null if it stays as it is.</summary>
    public float? UpdateLightning()
    {
        if (weatherStatus == SceneWeatherStatus.off) return null;
        var frame = lightningFrame % LIGHTNING_STAGE_FRAME[^1];
        lightningFrame = frame + 1;
        var stage = 0;
        while (frame >= LIGHTNING_STAGE_FRAME[stage]) stage++;
        if (LIGHTNING_STAGE_ARRAY[stage] == 1)
        {
            var start = LIGHTNING_STAGE_FRAME[stage - 1];
            var half = (LIGHTNING_STAGE_FRAME[stage] - start) * 0.5f;
            return (1 - (Math.Abs(frame - start - half) / half)) * lightningScale;
        }
        if (weatherStatus == SceneWeatherStatus.waitOff) weatherStatus = SceneWeatherStatus.off;
        return frame == 0 ? 0 : null;
    }
}
