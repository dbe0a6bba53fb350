using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Stand-in: the recorder that takes a screenshot at each level-up.</summary>
public sealed class CaptureScreenWhenLevelUp : Component;
