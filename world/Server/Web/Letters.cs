/*
 * Takes error reports and questions from the back end and writes each to a new folder, as JSON
 * plus numbered pictures. The constructor totals the bytes already on disk before it registers the
 * handlers, which both lead to one method. That method checks the whole letter, reserves its size
 * in a running total that concurrent requests share, and only then writes.
 */
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Microsoft.AspNetCore.Http;

namespace Vorn.Server;

/// <summary>
/// What clients send for people to read: error reports, and players' questions and complaints with their pictures. Each gets
/// a folder of its own, whose name owes nothing to the sender.
/// </summary>
sealed class Letters
{
    const int MaxPictures = 8;

    static readonly JsonSerializerOptions readable =
        new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    readonly string folder;
    readonly long space;
    readonly Action<string> log;
    long used;

    /// <param name="space">Bytes that all of them may take.</param>
    public Letters(BackEnd backEnd, string folder, long space, Action<string> log)
    {
        (this.folder, this.space, this.log) = (folder, space, log);
        used = Directory.CreateDirectory(folder).EnumerateFiles("*", SearchOption.AllDirectories).Sum(file => file.Length);
        backEnd.On("BugLog.index", form => Keep(form, "error"));
        backEnd.On("User.uploadQuestion", form => Keep(form, "question"));
        backEnd.LeaveUnsigned("User.uploadQuestion", "title");
    }

    async Task<Answer> Keep(IFormCollection form, string kind)
    {
        if (form["content"].ToString() == "") return Answer.Failed("empty");
        if (form.Files.Count > MaxPictures) return Answer.Failed("too_many_pictures");
        var pictures = new List<byte[]>();
        foreach (var file in form.Files)
        {
            using var content = new MemoryStream();
            await file.CopyToAsync(content);
            pictures.Add(content.ToArray());
        }
        // One unrecognised picture refuses the whole letter, before it takes up any space.
        if (!pictures.TrueForAll(picture => ExtensionOf(picture) != "")) return Answer.Failed("wrong_picture");

        var fields = form.Where(field => field.Key != "sign").ToDictionary(field => field.Key, field => field.Value.ToString());
        var text = Encoding.UTF8.GetBytes(JsonSerializer.Serialize(fields, readable));
        var size = text.Length + pictures.Sum(picture => (long)picture.Length);
        // Adding before comparing keeps two simultaneous letters from both taking the last space.
        // With a space of 1000 and 900 used, a letter of 200 gives 1100 and is taken back to 900;
        // one of 100 just fits.
        if (Interlocked.Add(ref used, size) > space)
        {
            Interlocked.Add(ref used, -size);
            log($"No room for another letter: {folder} is full");
            return Answer.Failed("full");
        }
        // A version 7 GUID starts with its creation time, so folders of one kind sort roughly by
        // age.
        var place = Directory.CreateDirectory(Path.Combine(folder, $"{kind}-{Guid.CreateVersion7():N}")).FullName;
        await File.WriteAllBytesAsync(Path.Combine(place, "letter.json"), text);
        for (var i = 0; i < pictures.Count; i++)
            await File.WriteAllBytesAsync(Path.Combine(place, $"picture-{i}{ExtensionOf(pictures[i])}"), pictures[i]);
        return Answer.Success();
    }

    /// <summary>
    /// Goes by the leading bytes, not by the name or type that the client sent. Empty if they match
    /// neither format or are too few.
    /// </summary>
    static string ExtensionOf(ReadOnlySpan<byte> picture)
    {
        if (picture.StartsWith((ReadOnlySpan<byte>)[0xFF, 0xD8, 0xFF])) return ".jpg";
        return picture.StartsWith((ReadOnlySpan<byte>)[0x89, (byte)'P', (byte)'N', (byte)'G']) ? ".png" : "";
    }
}
