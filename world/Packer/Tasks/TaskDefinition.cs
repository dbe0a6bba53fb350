namespace Vorn.Packing;

// The records that a "task" statement compiles to. Scripts and server read them by these names, in camel case.

/// <summary>A node of a map, with its position.</summary>
sealed record TaskPlace(int Map, int Node, float X, float Y, float Z);

/// <param name="Text">A text id.</param>
sealed record DialogueLine(bool IsPlayer, int Text);

/// <param name="Npc">A row of the scripts' NPC table.</param>
sealed record Dialogue(int Npc, TaskPlace Place, DialogueLine[] Lines);

/// <summary>The nodes that make a led NPC follow the player, and walk to the goal.</summary>
sealed record EscortNodes(int Follow, int Arrive);

/// <param name="Kind">The statement's keyword.</param>
/// <param name="Target">The monster to kill, or the map to clear.</param>
/// <param name="Talk">The dialogue with the NPC who is to be reached.</param>
sealed record TaskGoal(
    string Kind, int Text, TaskPlace? Place = null, int Target = 0, int Count = 1, EscortNodes? Escort = null,
    Dialogue? Talk = null);

sealed record RewardItem(int Kind, int Count);

sealed record DelayedGift(RewardItem Item, int Seconds);

/// <param name="From">Null for a task that starts by itself.</param>
sealed record TaskDefinition(
    int Id, int Title, Dialogue? From, TaskGoal Goal, Dialogue To, bool Film, int Exp, int Coins, List<RewardItem> Items,
    List<int> Opens, DelayedGift? Gift);
