/*
 * Lets scripts change maps, look up the current map's nodes, play stories and fill in worship and
 * camp data. EnterDung is the guarded way into a map: it asks CanTransferScene first and only then
 * LevelManager. The other methods pass their arguments to DupDataManager, StoryManager or
 * WorshipManager, which hold the data.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Script;

namespace Vorn.Core;

// Map changes and the current map's nodes.
public static partial class StaticModuleFunc
{
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int CurrentDupID() => LevelManager.Instance.CurrentDupID;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void EnterDung(int dungID)
    {
        // Passes true for isRecordTime, so the check is more than a plain question; keep it to one
        // call per attempt. A refused change is only logged: it is not queued, and the caller gets
        // no result.
        if (CanTransferScene(true, Config.transferSceneTime)) LevelManager.Instance.TryChangeToLevel(dungID);
        else CustomDebug.Log("切图未完成,禁止发送切图操作");
    }

    /// <summary>
    /// EnterDung runs this check itself, so a script that tests here and then calls EnterDung has
    /// it made twice.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool CanTransferScene(bool isRecordTime, short transferSceneTime) =>
        LevelManager.Instance.CanTransferScene(isRecordTime, transferSceneTime);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static Vector3 GetMissionPos(int id) => DupDataManager.Instance.GetPosByID(id);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int GetNPCTypeID(int id) => DupDataManager.Instance.GetNPCTypeID(id);

    /// <summary>
    /// Takes the id of a node and returns a type id, as GetNPCTypeID does, not the id of one placed
    /// object.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int GetSnareIdByNodeId(int nodeId) => DupDataManager.Instance.GetSnareTypeId(nodeId);

    /// <summary>The story plays, or holds its last frame, until <see cref="StopStory"/>.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void StartPlayStoryByID(int storyId) => StoryManager.Instance.StartPlayStoryByID(storyId, 0, 0, 0);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void StopStory() => StoryManager.Instance.StopStory();

    /// <summary>Returns the same-side area that the player stands in, or -1.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static int getUserBlockWallSameSide() =>
        ActorManager.Instance.GetActorByUID(UserDataManager.Instance.playeruid) is { } player
            ? DupDataManager.Instance.CheckIfSameSide(player.Pos)
            : -1;

    /// <param name="pointIds">A point of the current map for each statue.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetWorshipPosId(int[]? pointIds) => WorshipManager.Instance.SetStonePos(pointIds);

    /// <summary>
    /// Positions, images and signatures reach WorshipManager in three separate calls, and no order
    /// among them is enforced here.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetWorshipHonorId(int[]? imageIds) => WorshipManager.Instance.SetImageId(imageIds);

    /// <param name="guildId">Despite its name, the guild's index in the worship list.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetWorshipSignature(int guildId, string? signature) =>
        WorshipManager.Instance.SetSignature(guildId, signature);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetDupPlayCount(string key, int value) => DupDataManager.Instance.SetPlayCount(key, value);

    /// <summary>
    /// Takes no key, so it cannot be used to reset the count of a single key.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void ResetDupPlayCount() => DupDataManager.Instance.ResetPlayCount();

    /// <summary>
    /// Unlike the worship setters, this declares its arrays as non-null, so pass empty arrays when
    /// there are no camps.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetDupCampData(int[] ids, string[] campName, string[] serverName) =>
        DupDataManager.Instance.SetCampName(ids, campName, serverName);
}
