namespace Vorn.Core;

/// <summary>Stand-in: collects the drops that one request picks up.</summary>
public sealed class PickItemListControl
{
    public static PickItemListControl Instance => Shared.Of<PickItemListControl>();

    public void AddCanPickItem(uint uid, OnLineItemData? onlineData) { }

    public void ClearData() { }

    public void RemovePickItem(uint uid) { }
}
