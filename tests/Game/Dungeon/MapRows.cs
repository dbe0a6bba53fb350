using CusProtobuf;
using Vorn.Core;

namespace Vorn.Game.Tests;

static class MapRows
{
    public static DupConfigEContCS Login => Of(1000, EdupTypeECont.Guide);

    /// <summary>A row whose node data is named after its id.</summary>
    public static DupConfigEContCS Of(uint id, EdupTypeECont type, Action<DupConfigEContCS>? change = null)
    {
        var row = new DupConfigEContCS { id = id, dupType = (uint)type, sceneName = "", navName = "", configName = $"map{id}" };
        change?.Invoke(row);
        return row;
    }
}
