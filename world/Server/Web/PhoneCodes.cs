using System.Security.Cryptography;
using Microsoft.AspNetCore.Http;

namespace Vorn.Server;

/// <summary>
/// Phone number verification by a code that the player types into the game. This server sends no SMS; it writes the latest
/// code to a file.
/// </summary>
sealed class PhoneCodes
{
    const int MaxGuesses = 5;

    readonly ExpiringMap<string> codes;
    readonly ExpiringMap<int> guesses;
    readonly string sent;

    public PhoneCodes(BackEnd backEnd, WorldThread world, string folder, TimeProvider time)
    {
        codes = new ExpiringMap<string>(time, TimeSpan.FromMinutes(5));
        guesses = new ExpiringMap<int>(time, TimeSpan.FromMinutes(5));
        sent = Path.Combine(folder, "sent-code.txt");
        backEnd.On("User.get_code", form => world.Run(() => Send(form)));
        backEnd.On("User.validate_code", form => world.Run(() => Check(form)));
    }

    ApiResponse Send(IFormCollection form)
    {
        var phone = form["phone"].ToString();
        if (phone.Length is < 5 or > 15 || !phone.All(char.IsAsciiDigit)) return ApiResponse.Failed("wrong_phone");
        // Refuse a second code while one is pending, so that requesting codes can't buy more guesses.
        if (codes.Find(phone) != null) return ApiResponse.Failed("sent_already");
        var code = RandomNumberGenerator.GetString("0123456789", 6);
        codes.Put(phone, code);
        File.WriteAllText(sent, $"{phone} {code}\n");
        return ApiResponse.Success();
    }

    ApiResponse Check(IFormCollection form)
    {
        var phone = form["phone"].ToString();
        if (codes.Find(phone) is not { } code) return ApiResponse.Failed("no_code");
        var count = guesses.Find(phone);
        if (count == MaxGuesses) return ApiResponse.Failed("too_many_guesses");
        guesses.Put(phone, count + 1);
        if (form["code"].ToString() != code) return ApiResponse.Failed("wrong_code");
        codes.Remove(phone);
        guesses.Remove(phone);
        return ApiResponse.Success();
    }
}
