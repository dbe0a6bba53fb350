using System.Security.Cryptography;

namespace Vorn.Server;

/// <summary>What is kept of a password.</summary>
sealed record PasswordHash(int Rounds, byte[] Salt, byte[] Key)
{
    // Each hash keeps a processor busy for a good part of a second, so that guests could take them all.
    static readonly SemaphoreSlim processors = new(2);

    public static async Task<PasswordHash> Of(string password, int rounds)
    {
        var salt = RandomNumberGenerator.GetBytes(16);
        return new PasswordHash(rounds, salt, await Derive(password, salt, rounds));
    }

    public async Task<bool> Matches(string password)
    {
        var key = await Derive(password, Salt, Rounds);
        return CryptographicOperations.FixedTimeEquals(Key, key);
    }

    static async Task<byte[]> Derive(string password, byte[] salt, int rounds)
    {
        await processors.WaitAsync();
        try
        {
            return await Task.Run(() => Rfc2898DeriveBytes.Pbkdf2(password, salt, rounds, HashAlgorithmName.SHA256, 32));
        }
        finally
        {
            processors.Release();
        }
    }
}
