namespace Vorn.Core;

/// <summary>Stand-in: leaves footprints behind an actor.</summary>
public sealed class FootprintOnActor
{
    public FootprintOnActor(Actor actor) { }

    public void Init() { }

    public void ChangeFootPrintState() { }

    public void Update() { }

    public void Destroy() { }
}
