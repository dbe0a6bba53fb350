/*
 * Turns a positional list from the scripts into signed forms for player questions, guild reports
 * and phone checks. Read is the only way in, as the constructor is private: it decodes the list
 * and checks its length once, so the Make methods index it without further checks. What positions
 * 0, 1 and 5 hold depends on the form. The caller posts the returned form, and the signature is
 * added then.
 */
using System.Globalization;

namespace Vorn.Core;

/// <summary>Builds upload forms from the scripts' positional argument list, a string such as "[title,content,...]".</summary>
sealed class ServiceInfo
{
    /// <summary>
    /// The highest position used is Server, 9, so ten values make every index in this class valid.
    /// </summary>
    const int MinValueCount = 10;

    // Positions in the list that are the same for all forms. The others depend on the form.
    const int Type = 2, Time = 3, Account = 6, Version = 8, Server = 9;

    readonly string[] list;

    ServiceInfo(string[] list) => this.list = list;

    static string RoleId => UserDataManager.Instance.DBID.ToString(CultureInfo.InvariantCulture);

    /// <returns>Null if the list has too few values.</returns>
    public static ServiceInfo? Read(object? info)
    {
        // A decoded result that is null fails the pattern too, so it is logged and answered with
        // null like a short list.
        if ((info as string).JsonSimpleDecode() is { Length: >= MinValueCount } list) return new ServiceInfo(list);
        CustomDebug.LogError($"An upload needs a list of at least {MinValueCount} values");
        return null;
    }

    public SignedForm MakeQuestion(byte[]? image)
    {
        // A question names no accused player, so MakeReport leaves out "tiped_playerId".
        var form = MakeReport(title: Value(0), accused: null);
        if (image != null) AddImages(form, [image]);
        return form;
    }

    public SignedForm MakeGuildReport(byte[][] images)
    {
        // In a guild report position 0 holds the accused player and the title moves to position 5.
        var form = MakeReport(title: Value(5), accused: Value(0));
        AddImages(form, images);
        return form;
    }

    /// <summary>
    /// Each initializer entry calls SignedForm.Add, so every field is signed and a repeated name
    /// would throw. Entry order doesn't affect the signature, which sorts by name.
    /// </summary>
    public SignedForm MakePhoneCodeRequest() => new()
    {
        { "phone", Value(0) },
        { "method", "User.get_code" },
        { "partner_id", NativeInterfaceHelp.GetChannel() },
        { "uid", Value(Account) },
        { "role_id", RoleId },
        { "game_pkg", NativeInterfaceHelp.GetPackageName() },
        { "ip", PathManager.GetLocalIPv4() },
        { "server_id", Value(Server) },
        { "version_num", Value(Version) },
    };

    public SignedForm MakePhoneValidation() => new()
    {
        { "phone", Value(0) },
        { "code", Value(1) },
        { "method", "User.validate_code" },
        { "partner_id", NativeInterfaceHelp.GetChannel() },
        { "game_id", NativeInterfaceHelp.GetPlatform() },
        { "role_id", RoleId },
        { "uid", Value(Account) },
        { "game_pkg", NativeInterfaceHelp.GetPackageName() },
        { "server_id", Value(Server) },
        { "version_num", Value(Version) },
    };

    /// <param name="accused">The player that a guild report is about.</param>
    SignedForm MakeReport(string title, string? accused)
    {
        var form = new SignedForm { { "account", Value(Account) } };
        // Content and title are sent outside the signature; the other fields of the report are
        // signed.
        form.AddUnsigned("content", Value(1));
        form.Add("method", "User.uploadQuestion");
        form.Add("partner_id", NativeInterfaceHelp.GetChannel());
        form.Add("plat_uid", NativeInterfaceHelp.GetPlatform());
        form.Add("playerId", RoleId);
        form.Add("server_id", Value(Server));
        form.Add("time", list[Time]);
        form.AddUnsigned("title", title);
        if (accused != null) form.Add("tiped_playerId", accused); // sic
        form.Add("type", list[Type]);
        form.Add("version_num", Value(Version));
        return form;
    }

    static void AddImages(SignedForm form, byte[][] images)
    {
        if (images.Length > 0) CustomDebug.Log("已传入有效图片 ");
        foreach (var (i, image) in images.Index())
        {
            // Names must differ per image: three images become "img_url", "img_url_1" and
            // "img_url_2".
            form.Add(i == 0 ? "img_url" : string.Create(CultureInfo.InvariantCulture, $"img_url_{i}"), image);
        }
    }

    /// <summary>Returns a value without its surrounding quotes, if any.</summary>
    string Value(int index) => list[index].Trim('"');
}
