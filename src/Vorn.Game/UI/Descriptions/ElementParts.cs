using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>How an element looks in one state.</summary>
public sealed class ElemPresetData
{
    public int presetId;

    /// <summary>Of the text table; 0 keeps the text.</summary>
    public int textId;

    /// <summary>All zero keeps the colour.</summary>
    public Color textColor;

    /// <summary>Of the outline table; 0 for no outline.</summary>
    public uint outlineId;

    public string? spriteName;

    public ElemPresetData DeepClone() => (ElemPresetData)MemberwiseClone();
}

public sealed class RectTransformCompData
{
    public bool isInited;

    /// <summary>Seconds that it takes to come here or to leave for here.</summary>
    public float tweenTime = 0.5f;

    public int compOrder;
    public Vector3 position;
    public Vector2 deltaSize, anchorMin, anchorMax, pivot;

    /// <summary>Degrees.</summary>
    public Vector3 rotation;

    public Vector3 scale;

    public RectTransformCompData DeepClone() => (RectTransformCompData)MemberwiseClone();
}

public sealed class ImageCompData
{
    public bool isInited;
    public int compOrder;

    /// <summary>"atlas/sprite", or empty.</summary>
    public string imageName = "";

    public Color color;
    public string matName = "";
    public List<string> matKeys = [], matValues = [];

    /// <summary>The numbers of <see cref="Engine.ImageType"/> and <see cref="Engine.FillMethod"/>.</summary>
    public int imageType, fillCenter, fillMethod, fillOrigin;

    public float fillAmount;
    public int ClockWise;
    public bool fillClockWise;

    /// <summary>How <see cref="matValues"/> hold a colour.</summary>
    public static string EncodeMatColor(Color color) =>
        string.Create(CultureInfo.InvariantCulture, $"{color.R},{color.G},{color.B}");

    public ImageCompData DeepClone()
    {
        var copy = (ImageCompData)MemberwiseClone();
        (copy.matKeys, copy.matValues) = ([.. matKeys], [.. matValues]);
        return copy;
    }
}

public sealed class TextCompData
{
    public bool isInited;
    public int compOrder;

    /// <summary>Of the text table; below 1 for none.</summary>
    public int textId;

    public string fontName = "";
    public int fontSize;
    public Color fontColor;

    /// <summary>The numbers of <see cref="FontStyle"/>.</summary>
    public int fontStyle;

    public float lineSpacing;

    /// <summary>The numbers of <see cref="TextAnchor"/>.</summary>
    public int alignment;

    /// <summary>1: lines may run beyond its width; 2: beyond its height; 3: both.</summary>
    public int overflow;

    public uint outlineId;

    /// <summary>It shows emoji and links.</summary>
    public bool supportEmoji;

    public TextCompData DeepClone() => (TextCompData)MemberwiseClone();
}

/// <summary>Colours that run into each other between the corners of a text.</summary>
public sealed class TextEffectCompData
{
    public bool isInited;
    public Color topLeftColor, topRightColor, bottomLeftColor, bottomRightColor;

    /// <summary>0: over the whole text; 1: over each line.</summary>
    public int gradientType;

    public TextEffectCompData DeepClone() => (TextEffectCompData)MemberwiseClone();
}

/// <summary>What an input field shows while it is empty.</summary>
public sealed class InputFieldCompData
{
    public bool isInited;
    public int normalfontSize, normalAnchor;
    public Color normalFontColor;
    public int preFontSize, preAlignment;
    public Color preFontColor;
    public int preTextId;
    public int limit;

    public InputFieldCompData DeepClone() => (InputFieldCompData)MemberwiseClone();
}
