namespace Vorn.Server;

/// <summary>Hands out actor ids, starting above those that clients give to the actors that they create themselves.</summary>
sealed class Uids
{
    uint last = 100_000;

    public uint Next() => ++last;
}
