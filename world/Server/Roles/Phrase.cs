namespace Vorn.Server;

/// <summary>A text that the server sends in the language of each client.</summary>
readonly record struct Phrase(string English, string Chinese)
{
    public string In(Language language) => language == Language.English ? English : Chinese;
}
