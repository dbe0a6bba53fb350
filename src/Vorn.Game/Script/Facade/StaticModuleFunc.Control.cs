/*
 * Lets scripts freeze or release the player and start, query or cancel automatic travel. Input
 * changes go to PlayerIToAController, attributes to AttrManager and travel to JumpPointManager,
 * which holds the state of the journey. Travel calls return at once and report their outcome
 * through an optional callback.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Script;

namespace Vorn.Core;

// The player's input model, and automatic travel.
public static partial class StaticModuleFunc
{
    static JumpPointManager Travel => JumpPointManager.Instance;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static PlayerIToAController GetPlayerIToAController() => PlayerIToAController.Instance;

    /// <param name="model">0 freezes the player, 1 gives control back.</param>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void ChangeModelInputState(int model) => PlayerIToAController.Instance.ChangeModel((EPlayerInputModel)model);

    /// <summary>
    /// Changes only the input model; the revival itself is not done here. The controller returns to
    /// its last model, so the result depends on earlier changes such as ChangeModelInputState.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void PlayerRelive() => PlayerIToAController.Instance.ChangeToLastModel();

    /// <summary>
    /// Both arrays are passed on as they are, null included; matching keys to values is left to
    /// AttrManager.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void SetActorAttr(string[]? keys, float[]? values) => AttrManager.Instance.SetAttr(keys, values);

    /// <summary>
    /// The NavPos overloads differ in argument count: 2, 3 or 5. Another overload with one of these
    /// counts would be harder to tell apart from a script.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void NavPos(Vector3 pos, BaseDelegate<bool>? callback) => Travel.AddNavigationPos(pos, callback);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void NavPos(int targetDup, Vector3 pos, BaseDelegate<bool>? callback) =>
        Travel.AddNavigationPos(targetDup, pos, callback);

    /// <summary>
    /// The server comes before the map here, so the first argument has a different meaning than in
    /// the overload above, and the compiler cannot notice swapped integers.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void NavPos(int serverID, int targetDup, int lineIndex, Vector3 pos, BaseDelegate<bool>? callback) =>
        Travel.AddNavigationPos(serverID, targetDup, lineIndex, pos, callback);

    /// <inheritdoc cref="JumpPointManager.AddNavigationTask"/>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void AddNavigationTask(int[]? ids, BaseDelegate<bool>? callback, int serverID, bool isRandom) =>
        Travel.AddNavigationTask(ids, callback, serverID, isRandom);

    /// <summary>Does nothing, and never calls the callback.</summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void AddNavigationTaskToFight(int[]? ids, BaseDelegate<bool>? callback, int serverID, bool setFind) { }

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void AddTeleportTask(int targetDup, int targetNode, BaseDelegate<bool>? callback) =>
        Travel.SendTeleportTask(targetDup, targetNode, callback);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool IsNearby(int nodeID) => Travel.IsNearby(nodeID);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool IsNav() => Travel.HasNavMission();

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void CancelJumpTask() => Travel.CancelJumpTask();
}
