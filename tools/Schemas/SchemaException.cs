namespace Vorn.Schemas;

/// <summary>A schema asks for something that the messages of this game do not use.</summary>
sealed class SchemaException(string file, string message) : Exception(message)
{
    public string File { get; } = file;
}
