using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The model that an entity id stands for, and the motions of its states. Read-only at run time.</summary>
public sealed class EntityVO : Asset
{
    public int entityID;

    /// <summary>The name of the skeleton.</summary>
    public string boneName = "";

    /// <summary>A name ends in 0 for the body, which comes first, or in 1 for the head.</summary>
    public List<string>? partNames;

    /// <summary>The near and the far camera of model previews.</summary>
    public PreviewCamData[]? previewCamArray;

    /// <summary>One entry per character state, in the order of the state ids.</summary>
    public GroupsInState[]? groupsInStateArray;

    /// <summary>Compares by value. Caches still tell assets apart by reference, so this is not an override.</summary>
    public bool Equals(EntityVO? other) =>
        other != null && entityID == other.entityID && boneName == other.boneName
        && CompareList<string>.compare(partNames, other.partNames)
        && CompareList<PreviewCamData>.compare(previewCamArray, other.previewCamArray)
        && CompareList<GroupsInState>.compare(groupsInStateArray, other.groupsInStateArray);
}
