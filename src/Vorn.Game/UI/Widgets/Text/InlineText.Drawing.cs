using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Draws the emoji and the link underlines.</summary>
public sealed partial class InlineText
{
    /// <summary>Speed of the animation clock and clock time per frame: emoji advance one frame every 0.2 s.</summary>
    const float _AnimationSpeed = 5, _AnimationDeltaTime = 1;

    readonly List<EmojiSplitString> _listSpriteInfo = [];
    readonly MeshInfo _meshInfo = new();
    readonly TextGenerator underscore = new();
    readonly List<Rect> areas = [];
    SpriteGraphicInfo? _spriteGraphicInfo;
    float _animationTime;
    int _AnimationIndex;

    float Unit => 1 / PixelsPerUnit;

    /// <summary>All emoji in a text advance together.</summary>
    void DrawSpriteAnimation()
    {
        _animationTime += App.Clock.Delta * _AnimationSpeed;
        if (_animationTime < _AnimationDeltaTime) return;
        _animationTime = 0;
        _AnimationIndex++;
        RefreshMesh();
    }

    /// <summary>Emoji use a different texture from the glyphs, so a child graphic stretched over the text draws them.</summary>
    void AddSpriteGraphic()
    {
        var graphic = Object.GetAll<SpriteGraphic>(includeInactive: true).FirstOrDefault();
        if (graphic == null)
        {
            var child = Object.World.Create(nameof(SpriteGraphic), Transform);
            child.Layer = Object.Layer;
            graphic = child.Add<SpriteGraphic>();
        }
        var rect = graphic.Transform.Rect!;
        (rect.AnchorMin, rect.AnchorMax, rect.Position, rect.SizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero, Vector2.Zero);
        graphic.Enabled = markup.isSupportImageText;
        _spriteGraphicInfo = new SpriteGraphicInfo(graphic, new Mesh { Name = Object.Name });
    }

    void CalcQuadInfo()
    {
        foreach (var emoji in _listSpriteInfo)
        {
            InlineLayout.FindAreas(Layout, emoji.FirstCharacter, emoji.length, Unit, areas);
            if (areas.Count == 0) Array.Clear(emoji.pos);
            else InlineLayout.GetEmojiCorners(emoji.pos, areas[0], emoji.height, emoji.group!.listSpriteInfor[0].rect.Size);
        }
        if (_listSpriteInfo.Count > _meshInfo.Count) _meshInfo.Alloc(_listSpriteInfo.Count);
        else _meshInfo.Clear();
        for (var i = 0; i < _listSpriteInfo.Count; i++) _listSpriteInfo[i].pos.CopyTo(_meshInfo._Vertices, i * 4);
        RefreshMesh();
    }

    /// <summary>Updates the emoji mesh with the current animation frame.</summary>
    void RefreshMesh()
    {
        if (_spriteGraphicInfo is not var (graphic, mesh) || !graphic.Exists() || _listSpriteInfo.Count == 0) return;
        // The text has changed but is not laid out yet, as in a hidden cell.
        if (_listSpriteInfo.Count > _meshInfo.Count) return;
        for (var i = 0; i < _listSpriteInfo.Count; i++)
        {
            var frames = _listSpriteInfo[i].group!.listSpriteInfor;
            frames[_AnimationIndex % frames.Count].uv.CopyTo(_meshInfo._UV, i * 4);
        }
        (mesh.Vertices, mesh.Uv) = (_meshInfo._Vertices, _meshInfo._UV);
        mesh.Submeshes.Clear();
        mesh.Submeshes.Add(_meshInfo._Triangles);
        graphic.Transform.Rect!.Pivot = Transform.Rect!.Pivot;
        graphic.Color = Color.White.WithAlpha(Color.A);
        graphic.SetMesh(mesh);
    }

    /// <summary>Computes the links' bounds and adds their underlines.</summary>
    void CalcBoundsInfo(Geometry toFill)
    {
        foreach (var link in markup.splitList.OfType<LinkSplitString>())
        {
            InlineLayout.FindAreas(Layout, link.FirstCharacter, link.length, Unit, link.boxes);
            if (!link.showLine) continue;
            var color = HtmlColor.TryParse(link.lineColorStr, out var lineColor)
                ? ((Color)lineColor).WithAlpha(lineColor.A / 255f * Color.A)
                : Color;
            foreach (var box in link.boxes) AddLine(toFill, InlineLayout.Underline(box, Size), color);
        }
    }

    /// <summary>Stretches the underscore glyph, so that the underline is drawn in the same batch as the text.</summary>
    void AddLine(Geometry toFill, Rect line, Color color)
    {
        underscore.Populate("_", SettingsFor(line.Size) with { Breaks = null });
        var quad = underscore.Vertices;
        toFill.AddQuad(line, Rect.Between(quad[3].Uv, quad[1].Uv), color);
    }
}
