namespace Vorn.Core;

/// <summary>Stand-in: starts and ends the morph and the costume of one actor.</summary>
sealed class ActorTransformation
{
    public void MorphChange() { }

    public void StartMorph(uint _) { }

    public void EndMorph() { }

    public void StartCostume() { }

    public void EndCostume() { }
}
