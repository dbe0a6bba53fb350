/*
 * Provides the shared object that MultiLanguageManager.LocalizeBuiltInFiles initialises after
 * setting the built-in language.
 */
namespace Vorn.Core;

public sealed class GameTips
{
    public static GameTips Instance => Shared.Of<GameTips>();

    public void Init() { }
}
