/*
 * Loads buff rows into a dictionary by id and turns a row into a description of its visual effect.
 * GetBuffFxInfoByID joins the buff row with SceneFxTable, so both tables must be loaded for a
 * complete result.
 */
using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Buffs and their visual effects.</summary>
public static class BuffTable
{
    public const string buffInfoPath = "buffecontcs";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (buffInfoPath, BaseInfoLoaded));

    public static BuffEContCS? GetBuffInfo(int buffID) => Data.buffInfoDict.Find(buffID);

    /// <summary>The buff's visual effect, starting now; a default value for an unknown buff.</summary>
    public static BindArtEffectVO GetBuffFxInfoByID(int buffID)
    {
        if (GetBuffInfo(buffID) is not { } row) return default;
        var effect = SceneFxTable.GetSceneFxEContByID((int)row.lastFx);
        // A missing effect row still gives a usable value, with an empty name and an endless
        // duration. A duration of 3 is kept, while 0 becomes Endless.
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

    /// <summary>
    /// Ids are cast to int here because callers pass signed buff ids.
    /// </summary>
    static void BaseInfoLoaded(string name, object? bytes) => Data.Store<BuffEContCS_Assemble>(name, bytes,
        static table => Data.buffInfoDict = table.buffEContCSList.LastById(static row => (int)row.id));

    sealed class Rows : TableRows
    {
        public OrderedDictionary<int, BuffEContCS>? buffInfoDict;
    }
}
