using CusProtobuf;

namespace Vorn.Server;

/// <summary>A character that the server plays. Clients take it for another player, with a name in their own language.</summary>
sealed class Bot(uint uid, MapInstance map, MapPoint start, Role role, CharactorBaseInfoECont career, string chineseName)
    : Character(uid, map, start, role, career)
{
    protected override string NameIn(Language language) => language == Language.English ? Role.Name : chineseName;
}
