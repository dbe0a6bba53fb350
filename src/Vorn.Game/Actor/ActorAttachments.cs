namespace Vorn.Core;

/// <summary>The buffs and decorations of a full actor. They live as long as the actor, and so outlive its models.</summary>
sealed class ActorAttachments(Actor actor)
{
    public BuffOnActor Buffs { get; } = new(actor);
    public FootprintOnActor Footprints { get; } = new(actor);
    public FantasyOnActor Fantasy { get; } = new(actor);
    public MedalHonorOnActor MedalHonor { get; } = new(actor);
    public HaloOnActor Halo { get; } = new(actor);
    public SceneOnActor SceneEffects { get; } = new(actor);

    public void Init()
    {
        Buffs.Init();
        Fantasy.Init();
        MedalHonor.Init();
        Footprints.Init();
        Halo.Init();
        SceneEffects.Init();
    }

    public void Update()
    {
        Buffs.Update();
        Footprints.Update();
    }

    /// <summary>Stops the decorations that are bound to the current model.</summary>
    public void StopFx()
    {
        Fantasy.StopFx();
        MedalHonor.StopFx();
        SceneEffects.StopFx();
        Halo.StopFx();
    }

    public void Destroy()
    {
        Buffs.Destroy();
        Footprints.Destroy();
        Fantasy.Destroy();
        MedalHonor.Destroy();
        Halo.Destroy();
        SceneEffects.Destroy();
    }
}
