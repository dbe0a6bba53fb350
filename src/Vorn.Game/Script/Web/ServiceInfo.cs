using System.Globalization;

namespace Vorn.Core;

/// <summary>What scripts send for an upload: a text such as "[title,content,...]", in which each value has its place.</summary>
sealed class ServiceInfo
{
    const int FewestValues = 10;

    readonly string[] list;

    ServiceInfo(string[] list) => this.list = list;

    static string RoleId => UserDataManager.Instance.DBID.ToString(CultureInfo.InvariantCulture);

    /// <returns>None when values are missing.</returns>
    public static ServiceInfo? Read(object? info)
    {
        if ((info as string).JsonSimpleDecode() is { Length: >= FewestValues } list) return new ServiceInfo(list);
        CustomDebug.LogError($"An upload needs a list of at least {FewestValues} values");
        return null;
    }

    public SignedForm MakeQuestion(byte[]? picture)
    {
        var form = MakeReport(title: Plain(0), accused: null);
        if (picture != null) AddPictures(form, [picture]);
        return form;
    }

    public SignedForm MakeGuildReport(byte[][] pictures)
    {
        var form = MakeReport(title: Plain(5), accused: Plain(0));
        AddPictures(form, pictures);
        return form;
    }

    public SignedForm MakePhoneCodeRequest() => new()
    {
        { "phone", Plain(0) },
        { "method", "User.get_code" },
        { "partner_id", NativeInterfaceHelp.GetChannel() },
        { "uid", Plain(6) },
        { "role_id", RoleId },
        { "game_pkg", NativeInterfaceHelp.GetPackageName() },
        { "ip", PathManager.GetLocalIPv4() },
        { "server_id", Plain(9) },
        { "version_num", Plain(8) },
    };

    public SignedForm MakePhoneValidation() => new()
    {
        { "phone", Plain(0) },
        { "code", Plain(1) },
        { "method", "User.validate_code" },
        { "partner_id", NativeInterfaceHelp.GetChannel() },
        { "game_id", NativeInterfaceHelp.GetPlatform() },
        { "role_id", RoleId },
        { "uid", Plain(6) },
        { "game_pkg", NativeInterfaceHelp.GetPackageName() },
        { "server_id", Plain(9) },
        { "version_num", Plain(8) },
    };

    /// <param name="accused">Whom a guild report is about.</param>
    SignedForm MakeReport(string title, string? accused)
    {
        var form = new SignedForm { { "account", Plain(6) } };
        form.AddUnsigned("content", Plain(1));
        form.Add("method", "User.uploadQuestion");
        form.Add("partner_id", NativeInterfaceHelp.GetChannel());
        form.Add("plat_uid", NativeInterfaceHelp.GetPlatform());
        form.Add("playerId", RoleId);
        form.Add("server_id", Plain(9));
        form.Add("time", list[3]);
        form.AddUnsigned("title", title);
        if (accused != null) form.Add("tiped_playerId", accused); // sic
        form.Add("type", list[2]);
        form.Add("version_num", Plain(8));
        return form;
    }

    static void AddPictures(SignedForm form, byte[][] pictures)
    {
        if (pictures.Length > 0) CustomDebug.Log("已传入有效图片 ");
        foreach (var (i, picture) in pictures.Index())
        {
            form.Add(i == 0 ? "img_url" : string.Create(CultureInfo.InvariantCulture, $"img_url_{i}"), picture);
        }
    }

    /// <summary>Texts may come in quotes.</summary>
    string Plain(int place) => list[place].Trim('"');
}
