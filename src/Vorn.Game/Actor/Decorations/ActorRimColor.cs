using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Drives the rim colour (the flash of a hit) and the colour wave of a model's body materials.</summary>
public sealed class ActorRimColor
{
    const string RimColor = "_RimColor", WaveColor = "_WaveColor", WaveRange = "_WaveRange", WaveSpeed = "_WaveSpeed";

    readonly SkinMaterials skinMats = new();

    /// <summary>The values written so far, for the materials of the next clothes.</summary>
    readonly Dictionary<string, Vector4> written = [];

    bool isRunning, isFadeDown;

    /// <summary>Seconds: the duration of the rim change, and how much of it is over.</summary>
    float lastTime, passTime;

    Color startColor, targetColor;

    public void AdjustData(Actor act)
    {
        written.Clear();
        skinMats.Bind(act.Smr);
        ResetColor();
    }

    public void ResetColor()
    {
        isRunning = false;
        SetColor(Color.Black);
        SetWaveColor(Color.Black);
    }

    /// <summary>Fades from <paramref name="startColor"/> to black, and then shows <paramref name="targetColor"/>.</summary>
    public void SetRimColor(Color startColor, Color targetColor, float time) => Start(startColor, targetColor, time, fades: true);

    /// <summary>Holds a colour, and then shows black.</summary>
    public void SetRimColor(Color startColor, float time) => Start(startColor, Color.Black, time, fades: false);

    /// <summary>Called on death. The character shader has no death tint: the death clip alone shows it.</summary>
    public void SetTintColor() { }

    public void SetWaveColor(Color col) => Write(WaveColor, col.ToVector());

    public void SetWavRange(float range) => Write(WaveRange, new Vector4(range, 0, 0, 0)); // sic

    public void SetWavSpeed(float speed) => Write(WaveSpeed, new Vector4(speed, 0, 0, 0)); // sic

    public void Update()
    {
        if (skinMats.TakeChange())
        {
            foreach (var (property, value) in written) WriteToBody(property, value);
        }
        if (!isRunning) return;
        var color = isFadeDown ? Color.Lerp(startColor, Color.Black, passTime / lastTime) : startColor;
        passTime += App.Current.Clock.Delta;
        isRunning = passTime < lastTime;
        SetColor(isRunning ? color : targetColor);
    }

    public void End()
    {
        ResetColor();
        skinMats.Bind(null);
    }

    public void OnDestroy() => End();

    void Start(Color start, Color target, float time, bool fades)
    {
        startColor = start;
        targetColor = target;
        lastTime = time;
        passTime = 0;
        isFadeDown = fades;
        isRunning = true;
        SetColor(start);
    }

    void SetColor(Color color) => Write(RimColor, color.ToVector());

    void Write(string property, Vector4 value) => WriteToBody(property, written[property] = value);

    void WriteToBody(string property, Vector4 value)
    {
        foreach (var material in skinMats.All)
        {
            if (material != null && SkinMaterials.IsBody(material)) material.SetVector(property, value);
        }
    }
}
