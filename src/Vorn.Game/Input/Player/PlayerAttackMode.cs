/*
 * Wraps an attack mode in a mutable struct; ChangeMode alters just the copy it is called on.
 */
namespace Vorn.Core;

public enum EAttackMode
{
    Safe,
    Force,
    All,
}

public struct PlayerAttackMode(EAttackMode mode)
{
    public EAttackMode atkMode { get; private set; } = mode;

    public void ChangeMode(EAttackMode em) => atkMode = em;
}
