using CusProtobuf;

namespace Vorn.Core;

/// <summary>The <see cref="AbstractDupProgress"/> of each map type that the client can run.</summary>
sealed class DupProgressTable
{
    /// <summary>Maps of this group run as outdoor maps, whatever their type.</summary>
    const int OutdoorDupGroup = 3004;

    readonly AbstractDupProgress?[] dupProgressArray = new AbstractDupProgress?[8];

    /// <summary>Null for a type that the client cannot run.</summary>
    public AbstractDupProgress? this[EdupTypeECont type]
    {
        get => dupProgressArray.ElementAtOrDefault((int)type);
        set => dupProgressArray[(int)type] = value;
    }

    public static EdupTypeECont TypeOf(DupConfigEContCS row) =>
        row.dupGroup == OutdoorDupGroup ? EdupTypeECont.Outdoor : (EdupTypeECont)row.dupType;

    public void Init()
    {
        this[EdupTypeECont.Outdoor] = new OutdoorProgress();
        this[EdupTypeECont.Single] = new SingleProgress();
        this[EdupTypeECont.Guide] = new GuideDupProgress();
        this[EdupTypeECont.Robot] = new RobotProgress();
    }
}
