namespace Vorn.Core;

/// <summary>The objects that colour, shake and decorate one model. They share the lifetime of its state control.</summary>
sealed class ModelDrivers
{
    public ActorRimColor actorRimColor { get; } = new();
    public ActorFlowLight actorFlowLight { get; } = new();
    public ActorModelScaler modelScaler { get; } = new();
    public ActorFXDealer actorFXDealer { get; } = new();

    public void Bind(Actor actor)
    {
        actorRimColor.AdjustData(actor);
        actorFlowLight.AdjustData(actor);
        modelScaler.AdjustData(actor);
        actorFXDealer.AdjustData(actor);
    }

    public void Update()
    {
        actorRimColor.Update();
        actorFlowLight.Update();
        modelScaler.Update();
    }

    public void Unbind()
    {
        actorRimColor.End();
        actorFlowLight.End();
        actorFXDealer.End();
        modelScaler.End();
    }

    public void Destroy()
    {
        actorFXDealer.OnDestroy();
        actorRimColor.OnDestroy();
        actorFlowLight.OnDestroy();
        modelScaler.OnDestroy();
    }
}
