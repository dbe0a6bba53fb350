using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Draws and animates the emoji of an <see cref="InlineText"/>. Emoji use a different texture from the glyphs, so a child
/// graphic that is stretched over the text draws them.
/// </summary>
sealed class InlineEmoji
{
    /// <summary>Speed of the animation clock and clock time per frame: emoji advance one frame every 0.2 s.</summary>
    const float _AnimationSpeed = 5, _AnimationDeltaTime = 1;

    readonly List<EmojiSplitString> _listSpriteInfo = [];
    readonly MeshInfo _meshInfo = new();
    readonly List<Rect> areas = [];
    SpriteGraphicInfo? _spriteGraphicInfo;
    float _animationTime;
    int _AnimationIndex;

    /// <summary>Finds or creates the child graphic.</summary>
    public void AddSpriteGraphic(Text text, bool isEnabled)
    {
        var graphic = text.Object.GetAll<SpriteGraphic>(includeInactive: true).FirstOrDefault();
        if (graphic == null)
        {
            var child = text.Object.World.Create(nameof(SpriteGraphic), text.Transform);
            child.Layer = text.Object.Layer;
            graphic = child.Add<SpriteGraphic>();
        }
        var rect = graphic.Transform.Rect!;
        rect.AnchorMin = Vector2.Zero;
        rect.AnchorMax = Vector2.One;
        rect.Position = Vector2.Zero;
        rect.SizeDelta = Vector2.Zero;

        graphic.Enabled = isEnabled;
        _spriteGraphicInfo = new SpriteGraphicInfo(graphic, new Mesh { Name = text.Object.Name });
    }

    /// <summary>Takes the emoji of a new text. Nothing is drawn until <see cref="CalcQuadInfo"/> has run.</summary>
    public void Read(InlineMarkup markup)
    {
        _listSpriteInfo.Clear();
        _listSpriteInfo.AddRange(markup.splitList.OfType<EmojiSplitString>().Where(static emoji => emoji.group != null));
        if (_spriteGraphicInfo is not { _SpriteGraphic: var graphic } || !graphic.Exists()) return;
        graphic.SetMesh(null);
        graphic.Enabled = markup.isSupportImageText;
    }

    /// <summary>Positions each emoji over its placeholder characters.</summary>
    public void CalcQuadInfo(Text text, TextGenerator layout)
    {
        foreach (var emoji in _listSpriteInfo)
        {
            InlineLayout.FindAreas(layout, emoji.FirstCharacter, emoji.length, 1 / text.PixelsPerUnit, areas);
            if (areas.Count == 0) Array.Clear(emoji.pos);
            else InlineLayout.GetEmojiCorners(emoji.pos, areas[0], emoji.height, emoji.group!.listSpriteInfor[0].rect.Size);
        }
        if (_listSpriteInfo.Count > _meshInfo.Count) _meshInfo.Alloc(_listSpriteInfo.Count);
        else _meshInfo.Clear();
        for (var i = 0; i < _listSpriteInfo.Count; i++) _listSpriteInfo[i].pos.CopyTo(_meshInfo._Vertices, i * 4);
        RefreshMesh(text);
    }

    /// <summary>All emoji in a text advance together.</summary>
    public void DrawSpriteAnimation(Text text, float deltaTime)
    {
        _animationTime += deltaTime * _AnimationSpeed;
        if (_animationTime < _AnimationDeltaTime) return;
        _animationTime = 0;
        _AnimationIndex++;
        RefreshMesh(text);
    }

    /// <summary>Updates the mesh with the current animation frame.</summary>
    void RefreshMesh(Text text)
    {
        if (_spriteGraphicInfo is not var (graphic, mesh) || !graphic.Exists() || _listSpriteInfo.Count == 0) return;
        // The text has changed but is not laid out yet, as in a hidden cell.
        if (_listSpriteInfo.Count > _meshInfo.Count) return;
        for (var i = 0; i < _listSpriteInfo.Count; i++)
        {
            var frames = _listSpriteInfo[i].group!.listSpriteInfor;
            frames[_AnimationIndex % frames.Count].uv.CopyTo(_meshInfo._UV, i * 4);
        }
        mesh.Vertices = _meshInfo._Vertices;
        mesh.Uv = _meshInfo._UV;
        mesh.Submeshes.Clear();
        mesh.Submeshes.Add(_meshInfo._Triangles);
        graphic.Transform.Rect!.Pivot = text.Transform.Rect!.Pivot;
        graphic.Color = Color.White.WithAlpha(text.Color.A);
        graphic.SetMesh(mesh);
    }
}
