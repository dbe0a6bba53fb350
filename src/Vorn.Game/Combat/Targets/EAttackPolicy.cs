namespace Vorn.Core;

/// <summary>Whom the local player may attack. Under <see cref="none"/> there are no targets at all.</summary>
public enum EAttackPolicy : byte
{
    none,
    peace,
    force,
    all,
    defense,
    invade,
}
