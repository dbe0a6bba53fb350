using System.Numerics;

namespace Vorn.Server;

sealed record Location(int Map, float X, float Y, float Z, float Yaw)
{
    public static Location Of(Entity entity) =>
        new(entity.Map.Id, entity.Position.X, entity.Position.Y, entity.Position.Z, entity.Yaw);

    public MapPoint ToPoint() => new(0, new Vector3(X, Y, Z), Yaw);
}

/// <summary>Stores where each role stands, so that it comes back there.</summary>
sealed class Locations
{
    readonly Database database;
    readonly Table<Location> locations;

    public Locations(Database database, Roles roles)
    {
        this.database = database;
        locations = roles.OpenTable<Location>("locations");
    }

    public Location? Find(Role role) => locations.Find(role.Id);

    /// <summary>Writes the characters that have moved, in one transaction. A duellist keeps its last position outside.</summary>
    public void Save(params IEnumerable<Character> characters)
    {
        var moved = characters.Where(character => !character.Map.Data.IsDuel && Location.Of(character) != Find(character.Role))
            .ToList();
        if (moved.Count == 0) return;
        database.Transaction(() => moved.ForEach(character => locations.Put(character.Role.Id, Location.Of(character))));
    }
}
