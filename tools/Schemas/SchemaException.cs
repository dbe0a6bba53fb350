namespace Vorn.Schemas;

/// <summary>A schema uses a protobuf feature that the generator doesn't support.</summary>
sealed class SchemaException(string file, string message) : Exception(message)
{
    public string File { get; } = file;
}
