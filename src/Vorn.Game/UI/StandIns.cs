using Vorn.Core;
using Vorn.Engine;

// Stubs for UI systems that other code already calls but that are not implemented yet.
namespace Vorn.UI;

public sealed class MainIconManager
{
    public static MainIconManager Instance => Shared.Of<MainIconManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void Destroy() { }

    public void ChangeLanguage() { }
}
