/*
 * Numbers the keys for Keyboard, which shifts a ulong bit by each value, so values must stay below
 * 64.
 */
namespace Vorn.Engine;

/// <summary>The keys that the game uses.</summary>
public enum Key
{
    None,
    D1,
    D2,
    D3,
    D4,
    D5,
    D6,
    D7,
    D8,
    W,
    A,
    S,
    D,
    V,
    F5,
    Tab,
    Backspace,
    Enter,
    Escape,
    LeftControl,
    RightControl,
    LeftArrow,
    RightArrow,
    UpArrow,
    DownArrow,
}
