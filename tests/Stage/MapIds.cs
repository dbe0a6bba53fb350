namespace Vorn.World.Tests;

/// <summary>The maps of the sample world.</summary>
static class MapIds
{
    public const int Valley = 1001, Cave = 2001, Arena = 3001, Summit = 4105;
}
