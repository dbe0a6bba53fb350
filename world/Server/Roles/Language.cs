namespace Vorn.Server;

/// <summary>The client's language ids. Any other value is treated as Chinese, the protocol's default.</summary>
enum Language
{
    Chinese = 1,
    English = 3,
}
