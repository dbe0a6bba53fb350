using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>What holds on to actors for a while and how it looks.</summary>
public static class BuffTable
{
    public const string buffInfoPath = "buffecontcs";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (buffInfoPath, BaseInfoLoaded));

    public static BuffEContCS? GetBuffInfo(int buffID) => Own.buffInfoDict.Find(buffID);

    /// <summary>The effect that plays on an actor from now on; an empty record without such a buff.</summary>
    public static BindArtEffectVO GetBuffFxInfoByID(int buffID)
    {
        if (GetBuffInfo(buffID) is not { } row) return default;
        var effect = SceneFxTable.GetSceneFxEContByID((int)row.lastFx);
        return new BindArtEffectVO
        {
            parentBoneName = row.lastFxBone,
            effectName = effect?.name ?? "",
            castTime = App.Current.Clock.Time,
            lastTime = effect is { duration: > 0 } ? effect.duration : BindArtEffectVO.Endless,
            notFollowPos = row.fxNoBone == 1,
            offsetPos = CellText.Vector(row.fxoffset),
        };
    }

    static void BaseInfoLoaded(string name, object? bytes) => Own.Take<BuffEContCS_Assemble>(name, bytes,
        static table => Own.buffInfoDict = table.buffEContCSList.LastById(static row => (int)row.id));

    sealed class Rows : TableRows
    {
        public OrderedDictionary<int, BuffEContCS>? buffInfoDict;
    }
}
