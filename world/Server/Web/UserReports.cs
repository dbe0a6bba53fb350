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

    static readonly JsonSerializerOptions readable =
        new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    readonly string folder;
    readonly long quota;
    readonly Action<string> log;
    long used;

    /// <param name="quota">The disk quota for all reports, in bytes.</param>
    public UserReports(BackEnd backEnd, string folder, long quota, Action<string> log)
    {
        (this.folder, this.quota, this.log) = (folder, quota, log);
        used = Directory.CreateDirectory(folder).EnumerateFiles("*", SearchOption.AllDirectories).Sum(file => file.Length);
        backEnd.On("BugLog.index", form => Store(form, "error"));
        backEnd.On("User.uploadQuestion", form => Store(form, "question"));
        backEnd.LeaveUnsigned("User.uploadQuestion", "title");
    }

    async Task<ApiResponse> Store(IFormCollection form, string kind)
    {
        if (form["content"].ToString() == "") return ApiResponse.Failed("empty");
        if (form.Files.Count > MaxImages) return ApiResponse.Failed("too_many_images");
        var images = new List<byte[]>();
        foreach (var file in form.Files)
        {
            using var content = new MemoryStream();
            await file.CopyToAsync(content);
            images.Add(content.ToArray());
        }
        if (!images.TrueForAll(image => ExtensionOf(image) != "")) return ApiResponse.Failed("wrong_image");

        var fields = form.Where(field => field.Key != "sign").ToDictionary(field => field.Key, field => field.Value.ToString());
        var text = Encoding.UTF8.GetBytes(JsonSerializer.Serialize(fields, readable));
        var size = text.Length + images.Sum(image => (long)image.Length);
        if (Interlocked.Add(ref used, size) > quota)
        {
            Interlocked.Add(ref used, -size);
            log($"A report was refused: {folder} is full");
            return ApiResponse.Failed("full");
        }
        var reportFolder = Directory.CreateDirectory(Path.Combine(folder, $"{kind}-{Guid.CreateVersion7():N}")).FullName;
        await File.WriteAllBytesAsync(Path.Combine(reportFolder, "report.json"), text);
        for (var i = 0; i < images.Count; i++)
            await File.WriteAllBytesAsync(Path.Combine(reportFolder, $"image-{i}{ExtensionOf(images[i])}"), images[i]);
        return ApiResponse.Success();
    }

    static string ExtensionOf(ReadOnlySpan<byte> image)
    {
        if (image.StartsWith((ReadOnlySpan<byte>)[0xFF, 0xD8, 0xFF])) return ".jpg";
        return image.StartsWith((ReadOnlySpan<byte>)[0x89, (byte)'P', (byte)'N', (byte)'G']) ? ".png" : "";
    }
}
