namespace Vorn.Server;

/// <summary>The features that exist without maps, and that those on maps build on.</summary>
sealed record Lobby(
    Routes Routes, Database Database, Sessions Sessions, Entrance Entrance, Roles Roles, Bags Bags, Chat Chat, Uids Uids);
