using System.Security.Cryptography;

namespace Vorn.Server;

/// <summary>A salted PBKDF2 password hash.</summary>
sealed record PasswordHash(int Rounds, byte[] Salt, byte[] Key)
{
    // A hash takes a large fraction of a second; without a limit, unauthenticated clients could occupy every core.
    static readonly SemaphoreSlim hashSlots = new(2);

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
        await hashSlots.WaitAsync();
        try
        {
            return await Task.Run(() => Rfc2898DeriveBytes.Pbkdf2(password, salt, rounds, HashAlgorithmName.SHA256, 32));
        }
        finally
        {
            hashSlots.Release();
        }
    }
}
