namespace Vorn.Server;

/// <summary>Decides what a creature that no client controls does next. Called in each tick in which it can act.</summary>
interface IBrain
{
    void Think(Creature self);
}
