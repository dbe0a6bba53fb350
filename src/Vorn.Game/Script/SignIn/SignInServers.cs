namespace Vorn.Core;

/// <summary>Where the login view finds its servers. Whoever starts the program fills it in.</summary>
sealed class SignInServers
{
    public string GameHost { get; set; } = "";

    public int GamePort { get; set; }

    /// <summary>Of the web back end, such as "http://127.0.0.1:8080".</summary>
    public string WebAddress { get; set; } = "";

    /// <summary>Signs requests to the web back end. It is never logged.</summary>
    public string WebKey { get; set; } = "";
}
