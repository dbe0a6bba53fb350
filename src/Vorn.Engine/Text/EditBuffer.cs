namespace Vorn.Engine;

/// <summary>The text of an <see cref="InputField"/>, with its caret and selection, which always stay within the text.</summary>
sealed class EditBuffer
{
    public string Text
    {
        get;
        set
        {
            field = value;
            Caret = Caret;
            Anchor = Anchor;
        }
    } = "";

    /// <summary>The insertion index, which is also the moving end of the selection.</summary>
    public int Caret { get; set => field = Math.Clamp(value, 0, Text.Length); }

    /// <summary>The fixed end of the selection; equal to the caret when nothing is selected.</summary>
    public int Anchor { get; set => field = Math.Clamp(value, 0, Text.Length); }

    public (int From, int To) Selection => (Math.Min(Caret, Anchor), Math.Max(Caret, Anchor));

    /// <summary>The index of the character before the caret; a surrogate pair counts as one character.</summary>
    public int Previous => Characters.Previous(Text, Caret);

    /// <summary>The index after the character that follows the caret.</summary>
    public int Next => Characters.Next(Text, Caret);

    /// <param name="keepAnchor">Extends the selection instead of clearing it.</param>
    /// <returns>False if nothing changed.</returns>
    public bool MoveCaret(int index, bool keepAnchor = false)
    {
        if (Caret == index && (keepAnchor || Anchor == index)) return false;
        Caret = index;
        if (!keepAnchor) Anchor = index;
        return true;
    }

    /// <summary>Replaces a range of the text, and puts the caret after the replacement.</summary>
    public void Replace(int from, int to, string replacement)
    {
        Text = Text[..from] + replacement + Text[to..];
        MoveCaret(from + replacement.Length);
    }
}
