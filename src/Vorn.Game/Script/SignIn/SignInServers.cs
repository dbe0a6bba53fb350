namespace Vorn.Core;

/// <summary>Where the login view finds the game server. Whoever starts the program tells it.</summary>
sealed class SignInServers
{
    public string GameHost { get; set; } = "";

    public int GamePort { get; set; }
}
