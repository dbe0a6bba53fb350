using System.Collections;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// A form whose signature tells the web back end that the game sent it. Values may include player input, phone numbers
/// and passwords, so only field names may be logged.
/// </summary>
sealed class SignedForm : IEnumerable
{
    readonly WebForm form = [];
    readonly OrderedDictionary<string, string> signed = [];
    readonly List<string> names = [];

    string SignedText => PHPTool.GetSortParamsString(signed);

    /// <exception cref="ArgumentException">A signed field of this name already exists.</exception>
    public void Add(string name, string value)
    {
        signed.Add(name, value);
        AddUnsigned(name, value);
    }

    public void AddUnsigned(string name, string value)
    {
        form.Add(name, value);
        names.Add(name == "method" ? $"method={value}" : name);
    }

    /// <summary>Images are never signed.</summary>
    public void Add(string name, byte[] image)
    {
        form.Add(name, image);
        names.Add(name);
    }

    /// <param name="timeOut">Seconds; 0 means no limit as long as data keeps arriving.</param>
    public WebRequest Post(string url, float timeOut = 0) => Post(url, SignedText, timeOut);

    /// <param name="text">The text to sign, instead of the fields sorted by name.</param>
    public WebRequest Post(string url, string text, float timeOut = 0)
    {
        if (!Deployment.IsSecureUrl(url)) return App.Current.Web.Refuse("Forms are sent only over https or to this machine.");
        form.Add("sign", Md5.GetResInfoMd5(text));
        return App.Current.Web.Post(url, form, timeOut);
    }

    /// <summary>The signed fields and signature, for logging. Use only on forms without player data.</summary>
    public string ToQuery()
    {
        var fields = signed.Append(new KeyValuePair<string, string>("sign", Md5.GetResInfoMd5(SignedText)));
        return string.Join('&', fields.Select(static field => $"{field.Key}={field.Value}"));
    }

    /// <summary>A description that is safe to log: the field names and the method.</summary>
    public override string ToString() => string.Join('&', names);

    IEnumerator IEnumerable.GetEnumerator() => names.GetEnumerator();
}
