/*
 * Maps names to actions that set shader properties on a given material. Figure.Create runs the
 * action for each word of a look that is a key here, and does not read that word as a head, weapon
 * or passenger, so a new key must not equal one of those names.
 */
using Vorn.Engine;

namespace Vorn.Gallery.Sheets;

/// <summary>The character shader's effects, set on a material as the game sets them.</summary>
static class Glows
{
    public static readonly IReadOnlyDictionary<string, Action<Material>> ByName = new Dictionary<string, Action<Material>>
    {
        ["rim"] = static material => material.SetColor("_RimColor", Color.White),
        ["wave"] = static material =>
        {
            material.SetColor("_WaveColor", new Color32(216, 230, 228));
            material.SetFloat("_WaveRange", 0.3f);
            material.SetFloat("_WaveSpeed", 0.8f);
        },
        ["flow"] = static material =>
        {
            material.SetKeyword("FLOW_LIGHT_ON", true);
            material.SetFloat("_FlowLightOn", 1);
            // Looked up when the action runs, not when the dictionary is built, so the bundles
            // need to be open only by then.
            material.SetTexture("_FlowLightTex", Art.Find<Texture2D>("actor/tex/ripples"));
            material.SetColor("_FlowLightColor", new Color32(243, 213, 141));
            material.SetFloat("_FlowLightXSpeed", 0.2f);
        },
    };
}
