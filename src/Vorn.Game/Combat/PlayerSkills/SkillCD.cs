namespace Vorn.Core;

/// <param name="cdTime">The server time in milliseconds from which the skill can be used again.</param>
public readonly record struct SkillCD(int skillID, long cdTime);
