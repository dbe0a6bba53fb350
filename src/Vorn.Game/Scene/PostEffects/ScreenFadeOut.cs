using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Blends from a frozen image to a camera's live image. The caller drives the progress.</summary>
public sealed class ScreenFadeOut : Component
{
    const string Percent = "_Percent";

    Material? shaderFullMat, shaderSmallMat;
    EChangeFXType changeType;
    Texture? texture2D;
    float fullPercent;

    public enum EChangeFXType : byte
    {
        FullScreen,
        SmallScreen,
    }

    bool IsFullScreen => changeType == EChangeFXType.FullScreen;

    public void ChangeType(EChangeFXType type) => changeType = type;

    /// <summary>Sets the frozen image, which a full-screen fade takes at progress 0.</summary>
    public void SetTexture(Texture? texture) => texture2D = texture;

    /// <param name="percent">0 shows the frozen image and 1 the live one.</param>
    public void SetProcess(float percent)
    {
        if (!IsFullScreen)
        {
            shaderSmallMat?.SetFloat(Percent, percent);
            return;
        }
        fullPercent = percent;
        shaderFullMat?.SetFloat(Percent, percent);
        if (percent == 0) shaderFullMat?.SetTexture("_OldTex", texture2D);
    }

    protected override void OnCreated()
    {
        shaderFullMat = ResourcesHelper.Load("ScreenEffect/fade/ScreenFadeMat") as Material;
        shaderSmallMat = ResourcesHelper.Load("ScreenEffect/fade/ScreenSmallFadeMat") as Material;
    }

    protected override void OnUpdate()
    {
        // Every fade shares the material.
        if (IsFullScreen) shaderFullMat?.SetFloat(Percent, fullPercent);
    }

    protected override void OnImagePass(RenderTexture source, RenderTexture destination) =>
        PostEffectBase.Filter(source, destination, IsFullScreen ? shaderFullMat : shaderSmallMat);
}
