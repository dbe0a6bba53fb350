using System.Net;
using System.Security.Cryptography;
using Microsoft.AspNetCore.Http;

namespace Vorn.Server;

/// <summary>
/// Phone number verification by a code that the player types into the game. This server sends no SMS; it writes the latest
/// code to a file.
/// </summary>
sealed class PhoneCodes
{
    readonly ExpiringMap<string> codes;
    readonly GuessLimit guesses;
    readonly string codeFile;

    public PhoneCodes(BackEnd backEnd, WorldThread world, string folder, TimeProvider time)
    {
        codes = new ExpiringMap<string>(time, TimeSpan.FromMinutes(5));
        guesses = new GuessLimit(time, TimeSpan.FromMinutes(5));
        codeFile = Path.Combine(folder, "sent-code.txt");
        backEnd.On("User.get_code", form => world.Run(() => Send(form)));
        backEnd.On("User.validate_code", (form, sender) => world.Run(() => Check(form, sender)));
    }

    ApiResponse Send(IFormCollection form)
    {
        var phone = form["phone"].ToString();
        if (phone.Length is < 5 or > 15 || !phone.All(char.IsAsciiDigit)) return ApiResponse.Failed("wrong_phone");
        // Refuse a second code while one is pending, so that requesting codes can't buy more guesses.
        if (codes.Find(phone) != null) return ApiResponse.Failed("sent_already");
        var code = RandomNumberGenerator.GetString("0123456789", 6);
        codes.Put(phone, code);
        File.WriteAllText(codeFile, $"{phone} {code}\n");
        return ApiResponse.Success();
    }

    ApiResponse Check(IFormCollection form, IPAddress sender)
    {
        var phone = form["phone"].ToString();
        if (codes.Find(phone) is not { } code) return ApiResponse.Failed("no_code");
        if (!guesses.TryGuess(sender, phone)) return ApiResponse.Failed("too_many_guesses");
        if (form["code"].ToString() != code) return ApiResponse.Failed("wrong_code");
        codes.Remove(phone);
        guesses.Reset(sender, phone);
        return ApiResponse.Success();
    }
}
