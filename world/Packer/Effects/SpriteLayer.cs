using System.Text.Json.Nodes;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A layer of sprites that face the camera, or of marks that lie on the ground.</summary>
sealed class SpriteLayer : EffectLayer
{
    readonly EffectSprite sprite;
    BillboardMode mode;
    float aspect = 1, stretch, tumble, cycles;

    public SpriteLayer(EmitterSyntax emitter, EffectSprite sprite, BillboardMode mode) : base(emitter)
    {
        this.sprite = sprite;
        this.mode = mode;
        // Marks lie under everything else that is transparent, except for the scenery's own flat cards.
        if (mode == BillboardMode.Flat) SortingOrder = -1;
    }

    public override EffectMaterial Material => new("shader/fx_sprite", IsInFront) { Sprite = sprite };

    protected override string RendererType => nameof(BillboardRenderer);

    public override bool Read(string keyword, WordReader words)
    {
        switch (keyword)
        {
            case "aspect": aspect = words.Positive(); break;
            case "stretch":
                mode = BillboardMode.Stretched;
                stretch = words.Number();
                break;
            case "tumble": tumble = words.Number(); break;
            case "animate": cycles = words.Positive(); break;
            default: return base.Read(keyword, words);
        }
        return true;
    }

    protected override JsonObject RendererMembers() => new()
    {
        ["mode"] = $"{mode}",
        ["sheet"] = AssetJson.Of(sprite.Sheet with { Cycles = cycles }),
        ["aspect"] = aspect,
        ["stretch"] = stretch,
        ["tumble"] = tumble,
    };
}
