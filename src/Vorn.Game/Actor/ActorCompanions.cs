namespace Vorn.Core;

/// <summary>Stand-in: creates and removes the companion actors of one owner.</summary>
sealed class ActorCompanions
{
    public void Switch(EActorType _, bool _1) { }

    public void SwitchDragon(int _, bool _1) { }

    public void ShowDragon() { }
}
