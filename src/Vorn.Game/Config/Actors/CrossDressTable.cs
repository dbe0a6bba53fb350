using System.Globalization;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Costumes that the player can change into. Each has a variant per career and sex.</summary>
public static class CrossDressTable
{
    const int Careers = 4;

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, ("changeclothesecont", EntityLoaded));

    public static void EntityLoaded(string name, object? oj) => Data.Store<ChangeClothesECont_Assemble>(name, oj,
        static table => Data.entityIdEContList = table.changeClothesEContList);

    /// <summary>The entity that the player becomes; 0 for none.</summary>
    public static int GetModelInfoByID(int id, int career, int sex) => Pick(Find(id)?.entityID2, career, sex);

    /// <summary>The costume's outfit id in <see cref="BelongingTable"/>; 0 for none.</summary>
    public static int GetAvatarIdByID(int id, int career, int sex) => Pick(Find(id)?.belongingsID2, career, sex);

    static ChangeClothesECont? Find(int id) => Data.entityIdEContList?.Find(row => row.id == id);

    /// <param name="list">One value per career for sex 1, then the same for sex 2. Careers are numbered from 1.</param>
    static int Pick(string? list, int career, int sex)
    {
        var parts = list?.Replace("[", "").Replace("]", "").Split(',');
        var part = parts?.ElementAtOrDefault(((sex - 1) * Careers) + career - 1);
        return int.TryParse(part, CultureInfo.InvariantCulture, out var picked) ? picked : 0;
    }

    sealed class Rows : TableRows
    {
        public List<ChangeClothesECont>? entityIdEContList;
    }
}
