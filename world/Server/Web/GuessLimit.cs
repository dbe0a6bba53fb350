namespace Vorn.Server;

/// <summary>Limits the attempts at a secret. The count ends some time after the last allowed one. World thread only.</summary>
sealed class GuessLimit(TimeProvider time, TimeSpan lockout)
{
    const int MaxGuesses = 5;

    readonly ExpiringMap<int> guesses = new(time, lockout);

    /// <summary>Counts an attempt; returns false if the key has none left.</summary>
    public bool TryGuess(string key)
    {
        var count = guesses.Find(key);
        if (count == MaxGuesses) return false;
        guesses.Put(key, count + 1);
        return true;
    }

    public void Reset(string key) => guesses.Remove(key);
}
