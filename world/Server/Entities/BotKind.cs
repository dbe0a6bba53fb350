namespace Vorn.Server;

/// <param name="HomePoint">The id of a point node. On a map without that node, the bot is a traveller.</param>
/// <param name="Items">The look items that the bot wears over its outfit. It rides if one of them is a mount.</param>
sealed record BotKind(
    Phrase Name, int Career, int Sex, int Level, Outfit Outfit, BotBehaviour Behaviour,
    int HomePoint = 0, Membership? Membership = null, int[]? Items = null);
