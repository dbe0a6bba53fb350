namespace Vorn.Core;

/// <summary>Stand-in: safe areas.</summary>
public abstract class SafeAeraDealer : AbstractDupInfoDealer // sic
{
    public abstract bool CheckIfIsInRange(Actor actor);
}
