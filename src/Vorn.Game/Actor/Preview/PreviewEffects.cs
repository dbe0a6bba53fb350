using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// The ornament, medal, halos and footprints of a previewed model. The builder owns the effects themselves. The Show methods
/// return whether their effect is in place; the builder that they take is null while no entity is shown.
/// </summary>
sealed class PreviewEffects
{
    /// <summary>The type of additional effect that binds to the spine.</summary>
    const int OnSpine = 1;

    int footprintId;
    float lastFootprintTime;

    public Slot Fantasy { get; } =
        new(FantasyTable.GetFantasyFxInfoByID, static (builder, effect) => builder.AddAddictiveFx(effect.effectName!, OnSpine));

    public Slot MedalHonor { get; } = new(MedalHonorTable.GetMedalFxInfoByID, AddRecord);

    public Slot FollowerHalo { get; } = new(HaloTable.GetFollowerHaloFxInfoByID, AddRecord);

    public Slot BabyHalo { get; } = new(HaloTable.GetBabyHaloFxInfoByID, AddRecord);

    /// <summary>Lays a footprint once per interval, and returns true only in those calls or if there is nothing to lay.</summary>
    public bool ShowFootprint(in PreviewModelInfo info, ModelEntityCreater? builder)
    {
        if (info.footprintID != footprintId) HideFootprint(builder);
        if (info.footprintID < 1 || FxTable.GetFootmarkByID(info.footprintID) is not { } row) return true;
        var now = App.Current.Clock.Time;
        if (now < lastFootprintTime + row.interval) return false;
        var footprint = new BindArtEffectVO
        {
            effectName = row.name,
            lastTime = FootprintOnActor.LastTimeOf(row),
            offsetRot = new(0, info.angle, 0),
            isFootprint = true,
        };
        if (builder?.AddAddictiveFx(footprint) != true) return false;
        lastFootprintTime = now;
        footprintId = info.footprintID;
        return true;
    }

    /// <summary>The model has gone, and its effects with it. The next model gets them again.</summary>
    public void ForgetModel()
    {
        footprintId = 0;
        foreach (var slot in (ReadOnlySpan<Slot>)[Fantasy, MedalHonor, FollowerHalo, BabyHalo]) slot.Forget();
    }

    static bool AddRecord(ModelEntityCreater builder, BindArtEffectVO effect) => builder.AddAddictiveFx(effect);

    void HideFootprint(ModelEntityCreater? builder)
    {
        if (footprintId > 0) builder?.RemoveAddictiveFx(FxTable.GetFootmarkByID(footprintId)?.name);
        footprintId = 0;
    }

    /// <summary>One endless effect, chosen by an id.</summary>
    /// <param name="lookUp">Returns the effect of an id; it has no name if the id is unknown.</param>
    /// <param name="add">Returns false while the model is loading.</param>
    public sealed class Slot(Func<int, BindArtEffectVO> lookUp, Func<ModelEntityCreater, BindArtEffectVO, bool> add)
    {
        int shownId;
        string? shownName;

        public bool Show(int id, ModelEntityCreater? builder)
        {
            if (id == shownId) return true;
            if (!string.IsNullOrEmpty(shownName)) builder?.RemoveOneAdditiveFx(shownName);
            Forget();
            var effect = id > 0 ? lookUp(id) : default;
            if (!string.IsNullOrEmpty(effect.effectName) && (builder == null || !add(builder, effect))) return false;
            shownId = id;
            shownName = effect.effectName;
            return true;
        }

        public void Forget()
        {
            shownId = 0;
            shownName = null;
        }
    }
}
