namespace Vorn.Engine;

/// <summary>Draws the world through its cameras, the interface and full-screen pictures.</summary>
public sealed class Renderer
{
    readonly App app;

    internal Renderer(App app) => this.app = app;

    /// <summary>What a graphic without a material is drawn with: plain, tinted and blended.</summary>
    public Material DefaultMaterial { get; } = new(new Shader
    {
        Name = "Interface",
        Properties = new Dictionary<string, ShaderProperty>
        {
            [Material.MainTextureName] = new(ShaderPropertyKind.Texture, default),
            ["_Stencil"] = default,
            ["_StencilComp"] = default,
            ["_StencilOp"] = default,
            ["_StencilReadMask"] = default,
            ["_StencilWriteMask"] = default,
            ["_ColorMask"] = new(ShaderPropertyKind.Float, new System.Numerics.Vector4(15, 0, 0, 0)),
        },
    });

    /// <summary>Step 8 of a frame: all cameras in their order, each with its canvases.</summary>
    internal void DrawCameras() => _ = app;
}
