using System.Globalization;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Costumes that the player changes into. Each has a look for every career and sex.</summary>
public static class CrossDressTable
{
    const int Careers = 4;

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, ("changeclothesecont", EntityLoaded));

    public static void EntityLoaded(string name, object? oj) => Own.Take<ChangeClothesECont_Assemble>(name, oj,
        static table => Own.entityIdEContList = table.changeClothesEContList);

    /// <summary>The entity that the player becomes; 0 for none.</summary>
    public static int GetModelInfoByID(int id, int career, int sex) => Pick(Find(id)?.entityID2, career, sex);

    /// <summary>The outfit that he wears then, from <see cref="BelongingTable"/>; 0 for none.</summary>
    public static int GetAvatarIdByID(int id, int career, int sex) => Pick(Find(id)?.belongingsID2, career, sex);

    static ChangeClothesECont? Find(int id) => Own.entityIdEContList?.Find(row => row.id == id);

    /// <param name="list">The careers of sex 1, then those of sex 2, each from 1 on.</param>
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
