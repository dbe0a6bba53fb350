/*
 * Builds the signed request for login or registration and turns its outcome into either a token or
 * a text for the player. Ask only creates the request; the caller has to wait for it before
 * passing it to Read.
 */
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Asks the web back end for a token that proves who the player is.</summary>
static class AccountService
{
    public static WebRequest Ask(string method, string name, string password) =>
        new SignedForm { { "method", method }, { "account", name }, { "password", password } }.Post(PathManager.VornPHPPort);

    public static (string? Token, string Problem) Read(WebRequest request)
    {
        // Checked before the body is parsed, so that a failed transfer gets the network text and
        // not the general server one.
        if (request.Error != "") return (null, "无法连接账号服务器，请检查网络");
        var answer = Records.Read<Answer>(request.Bytes);
        // A success with an empty token doesn't count and goes on to the switch, as does an answer
        // of null, which ends at the general text.
        if (answer is { state: "success", data.token.Length: > 0 }) return (answer.data.token, "");
        return (null, answer?.info switch
        {
            "wrong_password" => "账号或密码不正确",
            "wrong_name" => "账号需为2到32个字符",
            "wrong_password_length" => "密码至少需要6个字符",
            "name_taken" => "这个账号已经被注册了",
            "too_many_guesses" => "尝试次数过多，请稍后再试",
            _ => "账号服务器出错了，请稍后再试",
        });
    }

    sealed class Answer
    {
        public string state { get; set; } = "";
        public string info { get; set; } = "";
        public Admission data { get; set; } = new();
    }

    sealed class Admission
    {
        public string token { get; set; } = "";
    }
}
