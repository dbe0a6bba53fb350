/*
 * Checks the base state machine's switching and activation through a machine with two recording
 * states. The test sets Next, both states return it as their decision, and each callback adds a
 * line to the shared Calls list, whose order is then compared.
 */
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class AIMachineTests : IDisposable
{
    readonly GameStage stage = new();
    readonly Machine machine = new();

    public AIMachineTests() => machine.Init(new Actor(1));

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Step_changes_state_only_when_the_decision_differs()
    {
        // A machine that was not activated must ignore updates.
        machine.Update();
        Assert.Empty(machine.Calls);
        machine.SetActive(true);
        // Drops the "enabled" entries, so that the list holds only what the updates cause.
        machine.Calls.Clear();

        machine.Update();
        // The second update ends Idle, starts Fun and already acts in it; the third finds the same
        // decision and only acts.
        machine.Next = EAIState.Fun;
        machine.Update();
        machine.Update();

        Assert.Equal(["Idle acts", "Idle ends", "Fun starts", "Fun acts", "Fun acts"], machine.Calls);
    }

    [Fact]
    public void Activation_acts_once_per_change_and_deactivation_resets_the_blackboard()
    {
        machine.sharedData.targetID = 7;

        // The first false counts as a change even on a new machine, and the repeated values add
        // nothing. Both states are told, not just the current one.
        foreach (var active in (bool[])[false, false, true, true]) machine.SetActive(active);

        Assert.Equal(["Idle disabled", "Fun disabled", "Idle enabled", "Fun enabled"], machine.Calls);
        Assert.Equal(0u, machine.sharedData.targetID);
    }

    sealed class Machine : BaseAIMachine
    {
        public List<string> Calls { get; } = [];

        public EAIState Next { get; set; }

        public override void InitState()
        {
            // The array is indexed by state id, so it must reach up to Fun; ids without a state
            // stay null.
            allStates = new BaseAIState?[(int)EAIState.Fun + 1];
            foreach (var id in (EAIState[])[EAIState.Idle, EAIState.Fun]) allStates[(int)id] = new RecordingState(this, id);
        }
    }

    sealed class RecordingState(Machine machine, EAIState id) : BaseAIState
    {
        public override int JudgeCondition() => (int)machine.Next;

        public override bool StartState()
        {
            machine.Calls.Add($"{id} starts");
            return true;
        }

        public override void EndState() => machine.Calls.Add($"{id} ends");

        public override void DoInState() => machine.Calls.Add($"{id} acts");

        public override void Enable() => machine.Calls.Add($"{id} enabled");

        public override void Disable() => machine.Calls.Add($"{id} disabled");
    }
}
