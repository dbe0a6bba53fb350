using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

// What the host's services call of other subsystems, until it is built. An extension gives way to the member of the same name
// as soon as its class has one.
namespace Vorn.Core;

sealed class StandInActor
{
    public Vector3 Pos => default;
}

static class HostStandIns
{
    extension(ActorManager actors)
    {
        public StandInActor? Player => null;
    }

    extension(UICompInstanceManager panels)
    {
        public object? GetUsingUIPanel(string cid) => Shared.Of<StandInPanels>().Contains(cid) ? panels : null;
    }

    extension(StaticModuleFunc)
    {
        /// <summary>Hands the picture over as it is.</summary>
        public static void GetPhonePhoto(string imagePath, int sign, BaseDelegate<int, byte[]> callback)
        {
            if (App.Current.Files.Read(imagePath) is { } picture) callback(sign, picture);
        }
    }
}

/// <summary>Panels that a test wants to be open.</summary>
sealed class StandInPanels : HashSet<string>;
