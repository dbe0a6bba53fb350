namespace Vorn.Core;

/// <summary>Does the work of one story node, and lives as long as that node.</summary>
public class BaseStoryDealer
{
    /// <summary>Ends whatever the dealer has started.</summary>
    public virtual void OnDestroy() { }
}
