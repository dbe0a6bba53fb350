using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Microsoft.AspNetCore.Http;

namespace Vorn.Server;

/// <summary>
/// Stores error reports and support questions, with their images. Each report gets its own folder, whose name contains no
/// client input.
/// </summary>
sealed class UserReports
{
    const int MaxImages = 8;

    /// <summary>
    /// In bytes, for each file: what it takes up on the disk besides its content, with its share of the folder.
    /// </summary>
    const int FileOverhead = 8 << 10;

    static readonly JsonSerializerOptions readable =
        new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    readonly string folder;
    readonly long quota;
    readonly Action<string> log;
    long used;

    /// <param name="quota">The disk quota for all reports, in bytes.</param>
    public UserReports(BackEnd backEnd, string folder, long quota, Action<string> log)
    {
        this.folder = folder;
        this.quota = quota;
        this.log = log;
        used = Directory.CreateDirectory(folder).EnumerateFiles("*", SearchOption.AllDirectories)
            .Sum(static file => file.Length + FileOverhead);
        backEnd.On("BugLog.index", form => Store(form, "error"));
        backEnd.On("User.uploadQuestion", form => Store(form, "question"));
        backEnd.LeaveUnsigned("User.uploadQuestion", "title");
    }

    async Task<ApiResponse> Store(IFormCollection form, string kind)
    {
        if (form["content"].ToString() == "") return ApiResponse.Failed("empty");
        if (form.Files.Count > MaxImages) return ApiResponse.Failed("too_many_images");
        var extensions = form.Files.Select(ExtensionOf).ToList();
        if (extensions.Contains("")) return ApiResponse.Failed("wrong_image");

        var fields = form.Where(field => field.Key != "sign").ToDictionary(field => field.Key, field => field.Value.ToString());
        var text = Encoding.UTF8.GetBytes(JsonSerializer.Serialize(fields, readable));
        var size = text.Length + FileOverhead + form.Files.Sum(static image => image.Length + FileOverhead);
        if (Interlocked.Add(ref used, size) > quota)
        {
            Interlocked.Add(ref used, -size);
            log($"A report was refused: {folder} is full");
            return ApiResponse.Failed("full");
        }
        var reportFolder = Directory.CreateDirectory(Path.Combine(folder, $"{kind}-{Guid.CreateVersion7():N}")).FullName;
        await File.WriteAllBytesAsync(Path.Combine(reportFolder, "report.json"), text);
        foreach (var (i, image) in form.Files.Index())
        {
            await using var file = File.Create(Path.Combine(reportFolder, $"image-{i}{extensions[i]}"));
            await image.CopyToAsync(file);
        }
        return ApiResponse.Success();
    }

    /// <returns>Empty if the file is no image.</returns>
    static string ExtensionOf(IFormFile image)
    {
        Span<byte> start = stackalloc byte[4];
        using var content = image.OpenReadStream();
        start = start[..content.ReadAtLeast(start, start.Length, throwOnEndOfStream: false)];
        if (start.StartsWith((ReadOnlySpan<byte>)[0xFF, 0xD8, 0xFF])) return ".jpg";
        return start.SequenceEqual((ReadOnlySpan<byte>)[0x89, (byte)'P', (byte)'N', (byte)'G']) ? ".png" : "";
    }
}
