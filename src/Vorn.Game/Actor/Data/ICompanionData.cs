namespace Vorn.Core;

/// <summary>The record of an actor that belongs to another actor.</summary>
interface ICompanionData
{
    /// <summary>The owner's uid; 0 for a mount or wing that has no owning actor.</summary>
    uint BelongID { get; set; }
}
