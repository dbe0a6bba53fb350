using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>Maps emoji tags to their sprites and sizes, as defined in the expression table.</summary>
public sealed class InlineManager
{
    const string Atlas = "tex_emoji/";

    readonly Dictionary<string, SpriteInfoGroup> tagSpriteInfo = [];
    List<ExpressionPropECont> rows = [];
    bool isInit;

    public static InlineManager Instance => Shared.Of<InlineManager>();

    /// <summary>Call after the tables have loaded.</summary>
    public void Initialize()
    {
        if (isInit) return;
        isInit = true;
        rows = ExpressionTable.getExpressionPropEContList() ?? [];
        PrepareAtlas();
    }

    public SpriteInfoGroup? GetSpriteInfoGroup(string tag) => tagSpriteInfo.GetValueOrDefault(tag);

    /// <summary>Falls back to the table's first emoji for an unknown tag.</summary>
    public SpriteInfoGroup? GetSpriteInfoGroupAways(string tag) => // sic
        GetSpriteInfoGroup(tag) ?? (rows.Count > 0 ? GetSpriteInfoGroup(rows[0].tag ?? "") : null);

    public string GetSpriteFullName(string name) => Atlas + name;

    /// <summary>Returns a sprite path that can be requested to load the atlas; empty if there are no emoji.</summary>
    public string GetPreSpriteFullName() => rows.Count > 0 && NamesOf(rows[0]) is [var first, ..] ? GetSpriteFullName(first) : "";

    public SpriteInfor GetSpriteInfor(Sprite sprite, Texture tex, int id) =>
        new(id, sprite, GetSpriteUV(new Vector2(tex.Width, tex.Height), sprite.Area));

    /// <summary>Returns a sprite's corner UVs, clockwise from the upper left.</summary>
    public Vector2[] GetSpriteUV(Vector2 texSize, Rect sprRect)
    {
        var (min, max) = (sprRect.Min / texSize, sprRect.Max / texSize);
        return [new Vector2(min.X, max.Y), max, new Vector2(max.X, min.Y), min];
    }

    public void PrepareAtlas() => UITextureResFactory.Instance.OrderSpriteRes(GetPreSpriteFullName(), 0, GetImageCallback);

    /// <summary>Called once the atlas has loaded, so the sprite requests made here complete synchronously.</summary>
    public void GetImageCallback(uint resIndex, SpriteRes sp2)
    {
        foreach (var row in rows)
        {
            var group = new SpriteInfoGroup { tag = row.tag ?? "", width = row.width, height = row.height_scale / 100f };
            var sprites = group.listSpriteInfor;
            foreach (var name in NamesOf(row))
            {
                UITextureResFactory.Instance.OrderSpriteRes(GetSpriteFullName(name), 0, (_, found) =>
                    sprites.Add(GetSpriteInfor(found.Value!, found.Value!.Texture, sprites.Count)));
            }
            if (sprites.Count > 0) tagSpriteInfo[group.tag] = group;
        }
    }

    /// <summary>Parses the name_arr column, a list such as "[smile,smile_2]".</summary>
    static string[] NamesOf(ExpressionPropECont row) => row.name_arr is { Length: > 2 } names ? names[1..^1].Split(',') : [];
}
