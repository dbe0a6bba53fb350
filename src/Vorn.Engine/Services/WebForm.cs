using System.Collections;
using System.Text;

namespace Vorn.Engine;

/// <summary>
/// POST form fields, sent in order as UTF-8: <c>new WebForm { { "method", "User.login" }, { "img_url", image } }</c>.
/// The form is sent as multipart/form-data if any field is binary, otherwise URL-encoded.
/// </summary>
public sealed class WebForm : IEnumerable
{
    readonly List<(string Name, string Text, byte[]? Data)> fields = [];

    public void Add(string name, string text) => fields.Add((name, text, null));

    public void Add(string name, byte[] data) => fields.Add((name, "", data));

    IEnumerator IEnumerable.GetEnumerator() => fields.GetEnumerator();

    internal HttpContent ToContent() => fields.Exists(static field => field.Data != null)
        ? ToMultipart()
        : new FormUrlEncodedContent(fields.Select(static field => KeyValuePair.Create(field.Name, field.Text)));

    // Built by hand: MultipartFormDataContent encodes non-ASCII names in a way that web servers do not understand.
    ByteArrayContent ToMultipart()
    {
        var boundary = Guid.NewGuid().ToString("N");
        using var body = new MemoryStream();
        foreach (var (name, text, data) in fields)
        {
            var head = $"--{boundary}\r\nContent-Disposition: form-data; name=\"{Quote(name)}\"";
            if (data != null) head += $"; filename=\"{Quote(name)}\"\r\nContent-Type: application/octet-stream";
            body.Write(Encoding.UTF8.GetBytes($"{head}\r\n\r\n"));
            body.Write(data ?? Encoding.UTF8.GetBytes(text));
            body.Write("\r\n"u8);
        }
        body.Write(Encoding.UTF8.GetBytes($"--{boundary}--\r\n"));
        var content = new ByteArrayContent(body.ToArray());
        content.Headers.TryAddWithoutValidation("Content-Type", $"multipart/form-data; boundary={boundary}");
        return content;
    }

    static string Quote(string name) => name.Replace("\"", "%22").Replace("\r", "%0D").Replace("\n", "%0A");
}
