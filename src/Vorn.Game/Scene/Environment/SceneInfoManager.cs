using System.Numerics;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Core;

/// <summary>Publishes the scene's fog, the player's position and lightning as global shader values.</summary>
public sealed class SceneInfoManager
{
    const string LightningRate = "_LightningRate";

    readonly LightningCycle lightning = new();
    SceneInfo? sceneInfo;

    public static SceneInfoManager Instance => Shared.Of<SceneInfoManager>();

    static ShaderGlobals Globals => App.Current.RenderPipeline.Globals;

    /// <summary>The values stay in force until the next scene replaces them.</summary>
    public void InitSceneInfo(SceneInfo? info)
    {
        if (info == null) return;
        sceneInfo = info;
        Globals.SetColor("_FogColor", info.fogColor);
        Globals.SetFloat("_FogStart", info.fogStartDistance);
        Globals.SetFloat("_FogDamping", info.fogDamping);
        Globals.SetVector("_LightCorrection", new Vector4(info.lightCorrection, 0));
        Globals.SetColor("_FollowColor", info.followColor);
        Globals.SetFloat("_FollowEnd", info.followEndDistance);
        Globals.SetFloat("_FollowDamping", info.followDamping);
        Globals.SetFloat("_LowTexIntensity", info.lowTexIntensity);
    }

    public void OnLeaveScene() => sceneInfo = null;

    public void Update()
    {
        if (sceneInfo == null) return;
        var actors = ActorManager.Instance;
        if ((actors.Player ?? actors.LastStoryActor) is { } character) SetCharacterPosition(character.Pos);
        if (lightning.UpdateLightning() is { } rate) Globals.SetFloat(LightningRate, rate);
    }

    /// <param name="scale">The brightness at the peak of a flash.</param>
    public void SetWeatherStatus(SceneWeatherStatus status, float scale)
    {
        lightning.Set(status, scale);
        if (status == SceneWeatherStatus.off) Globals.SetFloat(LightningRate, 0);
    }

    /// <summary>Sets the centre of the follow light.</summary>
    internal static void SetCharacterPosition(Vector3 position) => Globals.SetVector("_CharacterPos", new Vector4(position, 0));

    /// <summary>Sets the distance from the camera at which the fog hides everything; 0 for no limit.</summary>
    internal static void SetFogEnd(float distance) => Globals.SetFloat("_FogEnd", distance);
}
