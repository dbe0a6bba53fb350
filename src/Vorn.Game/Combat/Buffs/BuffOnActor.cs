using CusProtobuf;

namespace Vorn.Core;

/// <summary>Stand-in: the buffs on an actor.</summary>
public sealed class BuffOnActor
{
    public BuffOnActor(Actor actor) { }

    public void Init() { }

    public List<BuffInfo> GetAllBuffOnActor() => [];

    public void AddBuff(List<PBuffInfo> buffInfoList) { }

    public void UpdateBuff(List<PBuffInfo> buffInfoList) { }

    public void RemoveBuff(List<int> toRemoveBuff) { }

    public void PlayBuffFx(int buffId) { }

    public void ShowBuffOnEntityCreate() { }

    public void AddDizzy() { }

    public void RemoveDizzy() { }

    public bool ContainProtectBuff() => false;

    public void Update() { }

    public void Destroy() { }
}
