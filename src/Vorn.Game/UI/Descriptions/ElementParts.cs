using System.Globalization;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The appearance of an element in one state.</summary>
public sealed class ElemPresetData
{
    public int presetId;

    /// <summary>Text table id; 0 keeps the current text.</summary>
    public int textId;

    /// <summary>All zero keeps the current colour.</summary>
    public Color textColor;

    /// <summary>Outline table id; 0 for no outline.</summary>
    public uint outlineId;

    public string? spriteName;

    public ElemPresetData DeepClone() => (ElemPresetData)MemberwiseClone();
}

public sealed class RectTransformCompData
{
    public bool isInited;

    /// <summary>Duration in seconds, when this data defines an enter or exit tween.</summary>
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

    /// <summary>imageType and fillMethod are <see cref="Engine.ImageType"/> and <see cref="Engine.FillMethod"/> values.</summary>
    public int imageType, fillCenter, fillMethod, fillOrigin;

    public float fillAmount;
    public int ClockWise;
    public bool fillClockWise;

    /// <summary>Formats a colour for <see cref="matValues"/>.</summary>
    public static string EncodeMatColor(Color color) =>
        string.Create(CultureInfo.InvariantCulture, $"{color.R},{color.G},{color.B}");

    public ImageCompData DeepClone()
    {
        var copy = (ImageCompData)MemberwiseClone();
        copy.matKeys = [.. matKeys];
        copy.matValues = [.. matValues];
        return copy;
    }
}

public sealed class TextCompData
{
    public bool isInited;
    public int compOrder;

    /// <summary>Text table id; below 1 for no text.</summary>
    public int textId;

    public string fontName = "";
    public int fontSize;
    public Color fontColor;

    /// <summary>A <see cref="FontStyle"/> value.</summary>
    public int fontStyle;

    public float lineSpacing;

    /// <summary>A <see cref="TextAnchor"/> value.</summary>
    public int alignment;

    /// <summary>Flags: 1 allows horizontal overflow, 2 allows vertical overflow.</summary>
    public int overflow;

    public uint outlineId;

    /// <summary>Enables inline emoji and links.</summary>
    public bool supportEmoji;

    public TextCompData DeepClone() => (TextCompData)MemberwiseClone();
}

/// <summary>A four-corner colour gradient for a text.</summary>
public sealed class TextEffectCompData
{
    public bool isInited;
    public Color topLeftColor, topRightColor, bottomLeftColor, bottomRightColor;

    /// <summary>0: over the whole text; 1: over each line.</summary>
    public int gradientType;

    public TextEffectCompData DeepClone() => (TextEffectCompData)MemberwiseClone();
}

/// <summary>Input field settings. The "pre" members describe the placeholder text.</summary>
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
