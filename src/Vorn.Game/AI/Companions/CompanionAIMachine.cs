namespace Vorn.Core;

/// <summary>The machine of a companion that walks with its owner, at the owner's speed.</summary>
public abstract class CompanionAIMachine : BaseAIMachine
{
    readonly BusHandlers busHandlers;

    private protected CompanionAIMachine() =>
        busHandlers = new BusHandlers { Messages = [(ENotificationInfo.EntityCreatFinish, OnEntityCreatFinish)] };

    public override void Init(Actor player)
    {
        base.Init(player);
        busHandlers.Register();
    }

    public override void SetData() => sharedData.belongActor = sharedData.player.FindOwner();

    public override void UpdateData()
    {
        if (sharedData.belongActor is { } owner) sharedData.player.ActData.MoveSpeed = owner.ActData.MoveSpeed;
    }

    /// <summary>Any player's new model may be that of an owner who was missing or has been replaced.</summary>
    public void OnEntityCreatFinish(int noticeID, object? content) // sic
    {
        var owner = sharedData.player.FindOwner();
        foreach (var state in allStates) state?.UpdateBelongActor(owner);
    }

    internal void Destroy() => busHandlers.Remove();
}

/// <summary>The machine of a companion that also attacks whenever its owner casts. It steps even while inactive.</summary>
public abstract class FightingCompanionAIMachine : CompanionAIMachine
{
    private protected FightingCompanionAIMachine() { }

    public override void SetData()
    {
        base.SetData();
        sharedData.SetFollowRanges(ReadBaseRow("idlerange"), ReadBaseRow("followrange"));
        sharedData.attackTime = ReadBaseRow("atktime");
    }

    public override void Update() => Step();

    public override void UpdateData()
    {
        base.UpdateData();
        if (sharedData.belongActor is { } owner) sharedData.player.ActData.AttackSpeed = owner.ActData.AttackSpeed;
    }

    private protected abstract float ReadBaseRow(string field);
}
