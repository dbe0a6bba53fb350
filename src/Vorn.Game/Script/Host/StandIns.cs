// What the host's services call of other subsystems, until it is built.
namespace Vorn.Core;

public static class TitleTable
{
    public static bool IsContainTitleData(int id) => false;

    public static string? GetTitleDataStringByID(int id, string fieldName) => null;
}
