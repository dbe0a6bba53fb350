namespace Vorn.Core;

/// <summary>Stand-in: the player of voice messages.</summary>
public sealed class SoundHelp
{
    public static SoundHelp Instance => Shared.Of<SoundHelp>();

    public void Init() { }

    public void Destroy() => Shared.Forget<SoundHelp>();
}
