using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Stand-in: the statues of guild leaders that players worship.</summary>
public sealed class WorshipManager
{
    public static WorshipManager Instance => Shared.Of<WorshipManager>();

    public void Init() { }

    public void Destroy() => Shared.Forget<WorshipManager>();

    public List<PWorshipGuild>? guildList { get; set; }

    public Vector3 GetPosByStoneId(int slot) => Vector3.Zero;

    public float GetAngleByStoneId(int slot) => 0;

    public Actor? currentSelectActor { get; set; }

    public void UpdateSelecActor() { } // sic
}
