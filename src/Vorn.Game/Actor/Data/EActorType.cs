using Vorn.Script;

namespace Vorn.Core;

[ForScripts]
public enum EActorType
{
    OnLinePlayer = 1,
    Hero = 2,
    Monster = 3,

    /// <summary>Used only in messages: a summon gets a player's record and counts as <see cref="OnLinePlayer"/>.</summary>
    Summon = 4,
    Story = 5,
    Npc = 6,
    Item = 7,
    Follower = 8,
    Pet = 9,
    LoginActor = 10,
    Mount = 11,
    Wing = 12,
    Snare = 13,
    Collection = 14,
    CountDown = 15,
    Escort = 16,
    Baby = 17,
    Stone = 30,
    SceneAI = 31,
    Dragon = 32,
    Pet2 = 33,
}
