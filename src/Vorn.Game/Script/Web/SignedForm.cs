using System.Collections;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// A form for the web back end, which knows by its sign that the game sends it. Players write into such forms, and phone
/// numbers and passwords travel in them: only the names of the fields may be logged.
/// </summary>
sealed class SignedForm : IEnumerable
{
    readonly WebForm form = [];
    readonly OrderedDictionary<string, string> signed = [];
    readonly List<string> names = [];

    string SignedText => PHPTool.GetSortParamsString(signed);

    /// <exception cref="ArgumentException">There is a signed field of this name.</exception>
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

    /// <summary>Pictures are never signed.</summary>
    public void Add(string name, byte[] picture)
    {
        form.Add(name, picture);
        names.Add(name);
    }

    /// <param name="timeOut">Seconds; 0 lets it take as long as bytes arrive.</param>
    public WebRequest Post(string address, float timeOut = 0) => Post(address, SignedText, timeOut);

    /// <param name="text">What is signed, when it isn't the fields in the order of their names.</param>
    public WebRequest Post(string address, string text, float timeOut = 0)
    {
        form.Add("sign", Md5.GetResInfoMd5(text));
        return App.Current.Web.Post(address, form, timeOut);
    }

    /// <summary>All of it with its sign, for the log. Only for forms that tell nothing of the player.</summary>
    public string ToQuery()
    {
        var fields = signed.Append(new KeyValuePair<string, string>("sign", Md5.GetResInfoMd5(SignedText)));
        return string.Join('&', fields.Select(static field => $"{field.Key}={field.Value}"));
    }

    /// <summary>What may be logged of it.</summary>
    public override string ToString() => string.Join('&', names);

    IEnumerator IEnumerable.GetEnumerator() => names.GetEnumerator();
}
