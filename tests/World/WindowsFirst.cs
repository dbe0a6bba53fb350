using Vorn.World.Tests;
using Xunit.Sdk;
using Xunit.v3;

[assembly: TestCollectionOrderer<WindowsFirst>]

namespace Vorn.World.Tests;

/// <summary>Starts the window tests before all others: they run one after another, so they would otherwise end last.</summary>
public sealed class WindowsFirst : ITestCollectionOrderer
{
    public IReadOnlyCollection<T> OrderTestCollections<T>(IReadOnlyCollection<T> testCollections) where T : ITestCollection =>
        [.. testCollections.OrderByDescending(static collection => collection.TestCollectionDisplayName == nameof(GameWindow))];
}
