/*
 * Builds the error text for an unknown file kind by looking it up in a table of known formats,
 * with a plain message as the fallback.
 */
namespace Vorn.Packing;

/// <summary>Tells an author what to do with a file in a common format that the packer doesn't read.</summary>
static class ForeignKind
{
    /// <summary>
    /// Entries must be in lower case, because Describe converts the kind before it compares.
    /// </summary>
    static readonly (string[] Kinds, string Advice)[] Known =
    [
        (["fbx", "obj", "dae", "blend", "stl", "usd", "usdz"], "Export the model as glTF 2.0 (.glb)."),
        (["mp3", "flac", "opus", "oga", "m4a", "aac", "wma", "aiff"], "Convert the sound to Ogg Vorbis (.ogg) or WAV."),
        (["jpeg"], "Rename the image to .jpg."),
        (["webp", "gif", "bmp", "tga", "tif", "tiff", "psd", "avif", "dds", "ktx2"], "Convert the image to PNG or JPEG."),
        (["mp4"], "Name the video NAME.file.mp4."),
        (["mov", "mkv", "webm", "avi"], "Convert the video to MP4, and name it NAME.file.mp4."),
    ];

    /// <summary>
    /// Without a match, Find returns a default tuple whose Advice is null, which selects the second
    /// message. "FBX" therefore still gets its export advice, while "GLB" gets the hint about lower
    /// case.
    /// </summary>
    public static string Describe(string kind) =>
        Array.Find(Known, format => format.Kinds.Contains(kind.ToLowerInvariant())).Advice is { } advice
            ? $"The kind '{kind}' is not supported. {advice}"
            : $"There is no kind of source '{kind}'."
                + (kind.Any(char.IsAsciiLetterUpper) ? " File kinds are in lower case." : "");
}
