// Tests run serially: the game's singletons and the keyboard are per process.
[assembly: CollectionBehavior(CollectionBehavior.CollectionPerAssembly)]
