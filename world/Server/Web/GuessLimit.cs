using System.Net;

namespace Vorn.Server;

/// <summary>
/// Limits the attempts of a sender at a secret. Others can still try it; otherwise anyone could lock its owner out. The count
/// ends some time after the last allowed attempt. World thread only.
/// </summary>
sealed class GuessLimit(TimeProvider time, TimeSpan lockout)
{
    const int MaxGuesses = 5;

    readonly ExpiringMap<int> guesses = new(time, lockout);

    /// <summary>Counts an attempt; returns false if the sender has none left.</summary>
    /// <param name="secret">What the secret protects, such as an account. The caller limits its length.</param>
    public bool TryGuess(IPAddress sender, string secret)
    {
        var key = Key(sender, secret);
        var count = guesses.Find(key);
        if (count == MaxGuesses) return false;
        guesses.Put(key, count + 1);
        return true;
    }

    public void Reset(IPAddress sender, string secret) => guesses.Remove(Key(sender, secret));

    static string Key(IPAddress sender, string secret) => $"{sender} {secret}";
}
