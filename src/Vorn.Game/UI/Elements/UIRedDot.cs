using System.Globalization;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Resource;

namespace Vorn.UI;

/// <summary>The mark at the upper right corner of an element that has news, with a count if there is one.</summary>
public sealed class UIRedDot
{
    public const string PICTURE_NAME = "rtex_main/common_img_tippoint";

    /// <summary>Of the constants table: how wide a dot is.</summary>
    const int SizeRow = 80000;

    const float UsualSize = 20, CountFontSize = 15;
    const int PicturePlace = 900, CountPlace = 901;

    readonly string fontPath = PathManager.UIFontPath("fnt_main");
    readonly Image imageComp;
    Text? textComp;
    Transform? parent;
    SpriteRes? spriteRes;
    bool isOrdered, isDestroyed;

    public UIRedDot()
    {
        imageComp = Make<Image>("img_red");
        Order();
    }

    static Vector2 GO_ANCHOR => Vector2.One;

    static Vector2 GO_ANCHOR_POSITION => new Vector2(-10) * UIRoot.ScaleFactorBaseOn720;

    static Vector2 GO_SIZE_DETAL // sic
    {
        get
        {
            var isNumber = float.TryParse(ConstTable.GetContentByID(SizeRow), CultureInfo.InvariantCulture, out var size);
            return new Vector2(isNumber ? size : UsualSize) * UIRoot.ScaleFactorBaseOn720;
        }
    }

    /// <param name="parent">The node of an element.</param>
    public void SetParent(Transform parent)
    {
        this.parent = parent;
        Order();
        Hang(imageComp, PicturePlace);
        if (textComp != null) Hang(textComp, CountPlace);
    }

    /// <param name="count">Is shown when there is one.</param>
    public void Show(int count)
    {
        imageComp.Enabled = true;
        if (count > 0) textComp ??= CreateCountGameObject();
        if (textComp != null) textComp.Content = count > 0 ? count.ToString(CultureInfo.InvariantCulture) : "";
    }

    public void Hide()
    {
        imageComp.Enabled = false;
        if (textComp != null) textComp.Content = "";
    }

    public void Recycle()
    {
        GiveBack();
        var pool = UIPool.Instance.UIRedDotPool;
        imageComp.Transform.SetParent(pool);
        textComp?.Transform.SetParent(pool);
        parent = null;
    }

    public void Destory() // sic
    {
        isDestroyed = true;
        if (textComp?.Font != null) FontLab.Instance.RemoveResRef(fontPath);
        imageComp.Object.DestroyNow();
        textComp?.Object.DestroyNow();
        GiveBack();
    }

    public void OnSpriteResBack(uint resIndex, SpriteRes res)
    {
        if (isDestroyed || !isOrdered || spriteRes != null)
        {
            UITextureResFactory.Instance.RecycleRes(res);
            return;
        }
        spriteRes = res;
        imageComp.Sprite = res.Value;
    }

    public void OnTextFontResBack(string name, object? obj)
    {
        if (isDestroyed) FontLab.Instance.RemoveResRef(name);
        else if (obj != null && textComp != null) textComp.Font = obj as Font;
    }

    static T Make<T>(string name) where T : Graphic, new()
    {
        var graphic = App.Current.World.Create(name).Add<T>();
        var rect = graphic.Transform.Rect!;
        rect.AnchorMin = rect.AnchorMax = GO_ANCHOR;
        rect.SizeDelta = GO_SIZE_DETAL;
        return graphic;
    }

    /// <summary>A dot from the pool has given its sprite back, and its atlas may have gone since.</summary>
    void Order()
    {
        if (isOrdered) return;
        isOrdered = true;
        UITextureResFactory.Instance.OrderSpriteRes(PICTURE_NAME, 0, OnSpriteResBack);
    }

    void GiveBack()
    {
        isOrdered = false;
        UITextureResFactory.Instance.RecycleRes(spriteRes);
        spriteRes = null;
    }

    void Hang(Graphic graphic, int place)
    {
        graphic.Transform.SetParent(parent);
        graphic.Transform.LocalScale = Vector3.One;
        graphic.Transform.Rect!.Position = GO_ANCHOR_POSITION;
        graphic.Transform.SiblingIndex = place;
    }

    Text CreateCountGameObject()
    {
        var text = Make<Text>("tet_red");
        text.Size = (int)MathF.Round(CountFontSize * UIRoot.ScaleFactorBaseOn720);
        (text.Wrap, text.Markup, text.Anchor) = (false, false, TextAnchor.MiddleCenter);
        if (parent != null) Hang(text, CountPlace);
        textComp = text;
        FontLab.Instance.RequestRes(fontPath, OnTextFontResBack);
        return text;
    }
}
