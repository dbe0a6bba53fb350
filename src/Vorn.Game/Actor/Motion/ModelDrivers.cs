namespace Vorn.Core;

/// <summary>The objects that colour, shake and decorate one model. They share the lifetime of its state control.</summary>
sealed class ModelDrivers
{
    public ActorRimColor RimColor { get; } = new();
    public ActorFlowLight FlowLight { get; } = new();
    public ActorModelScaler Scaler { get; } = new();
    public ActorFXDealer Effects { get; } = new();

    public void Bind(Actor actor)
    {
        RimColor.AdjustData(actor);
        FlowLight.AdjustData(actor);
        Scaler.AdjustData(actor);
        Effects.AdjustData(actor);
    }

    public void Update()
    {
        RimColor.Update();
        FlowLight.Update();
        Scaler.Update();
    }

    public void Unbind()
    {
        RimColor.End();
        FlowLight.End();
        Effects.End();
        Scaler.End();
    }

    public void Destroy()
    {
        Effects.OnDestroy();
        RimColor.OnDestroy();
        FlowLight.OnDestroy();
        Scaler.OnDestroy();
    }
}
