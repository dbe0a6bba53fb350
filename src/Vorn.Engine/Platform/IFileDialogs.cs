namespace Vorn.Engine.Platform;

/// <summary>The system's own windows in which a person chooses a file. Main thread.</summary>
interface IFileDialogs
{
    /// <summary>The path of a picture; null when the person chose none. Fails where the system has no such window.</summary>
    Task<string?> ChoosePicture();
}
