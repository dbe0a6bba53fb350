using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A question to the web back end, signed with the key that both sides know.</summary>
sealed class SignedRequest
{
    /// <summary>Seconds.</summary>
    public const float TimeOut = 25;

    readonly WebForm form = [];

    /// <param name="fields">In the order in which they are sent.</param>
    public SignedRequest(params IReadOnlyList<(string Name, string Value)> fields)
    {
        var sorted = fields.OrderBy(static field => field.Name, StringComparer.Ordinal);
        var signed = string.Join('&', sorted.Select(static field => field.Name + field.Value));
        (string Name, string Value)[] all = [.. fields, ("sign", Md5.GetResInfoMd5(signed))];
        foreach (var (name, value) in all) form.Add(name, value);
        Text = $"{Address}/?{string.Join('&', all.Select(static field => $"{field.Name}={field.Value}"))}";
    }

    /// <summary>For the log.</summary>
    public string Text { get; }

    static string Address => PathManager.VornPHPPort;

    public WebRequest Send() => App.Current.Web.Post(Address, form, TimeOut);
}
