using Vorn.Core;

namespace Vorn.UI;

/// <summary>Stand-in: the name above an actor's head.</summary>
public sealed class ActorOverHeadComp
{
    public void Show(Actor actor) { }

    public void OnStroyLateProcess(int storyid, int main) { } // sic

    public void OnDestroy() { }
}
