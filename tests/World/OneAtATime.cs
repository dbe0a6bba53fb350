// A process has one game and one keyboard.
[assembly: CollectionBehavior(CollectionBehavior.CollectionPerAssembly)]
