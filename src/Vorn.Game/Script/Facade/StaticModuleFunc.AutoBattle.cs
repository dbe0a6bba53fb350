using System.Runtime.CompilerServices;
using Vorn.Script;

namespace Vorn.Core;

// The state and the statistics of the automatic battle. The figures are 0 unless the player has its usual agent.
public static partial class StaticModuleFunc
{
    static AIAgent? OwnAgent => ActorManager.Instance.Player?.aiAgent;

    static PlayerAIAgent? BattleAgent => OwnAgent as PlayerAIAgent;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static bool IsAIActive() => OwnAgent is RobotAIAgent { IsAIActive: true } or PlayerAIAgent { IsAIActive: true };

    /// <returns>Seconds; -1 for a slot without a skill.</returns>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static float GetSkillRemainCD(int index) => BattleAgent?.GetRemainCDOnPanel(index) ?? 0;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static long GetAutoFightExpSum() => BattleAgent?.autoFightExpSum ?? 0;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static long GetAutoFightAddExpRecevieNum() => BattleAgent?.autoFightAddExpRecevieNum ?? 0;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static long GetAutoFightAddExpRate() => BattleAgent?.addExpRate ?? 0;
}
