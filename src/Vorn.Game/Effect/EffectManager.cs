using System.Numerics;
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;
using static Vorn.Core.EffectRes;

namespace Vorn.Core;

/// <summary>
/// Hands out the visual effects of actors, scenes and the UI. A request returns at once, and the effect appears when it has
/// loaded. Stopped effects are kept for reuse. UI positions are screen pixels from the lower left corner.
/// </summary>
public sealed class EffectManager
{
    /// <summary>Seconds between two cleans of the recycled effects, and the minimum age of what a clean destroys.</summary>
    public const float EFFECT_DESTROY_TIME = 40;

    /// <summary>Seconds after recycling in which an effect with "notRecycle" survives a dungeon change.</summary>
    public const float EFFECT_CHANGEDUP_DESTROY_TIME = 3.4f;

    /// <summary>Up to this many recycled effects are never cleaned.</summary>
    public const int EFFECT_CLEAN_COUNT = 40;

    public const string EFFECT_ROOT_NAME = "[Effect]", MAINUI_EFFECT_ROOT_NAME = "[Effect_MainUI]";

    /// <summary>The importance levels of the local player's effects and of all others.</summary>
    internal const int OwnLevel = 0, OthersLevel = 1;

    const uint PreloadOnEnterGame = 1;

    readonly EffectRoots roots = new();
    readonly EffectPool pool;
    readonly Dictionary<string, int> effectCustomIdDict = [];
    readonly BusHandlers busHandlers;
    int effectCustomId;

    public EffectManager()
    {
        pool = new EffectPool(roots);
        busHandlers = new BusHandlers { Commands = [(NoticeCommand.ENTER_GAME_MSG, OnEnterGame)] };
    }

    [ForScripts]
    public static EffectManager Instance => Shared.Of<EffectManager>();

    /// <param name="anchorType">0 to 8: the points of a 3 x 3 grid, row by row from the upper left.</param>
    public static Vector2 GetAnchorPos(uint anchorType)
    {
        var screen = App.Current.Screen;
        var x = anchorType % 3 * screen.Width / 2f;
        return (anchorType / 3) switch
        {
            0 => new Vector2(x, screen.Height - (Config.hasBanner ? screen.Height * Config.offsetPercent : 0)),
            1 => new Vector2(x, screen.Height / 2f),
            2 => new Vector2(x, 0),
            _ => Vector2.Zero,
        };
    }

    public void Init() => busHandlers.Register();

    [MethodImpl(CodePatch.Replaceable)]
    public void Update() => pool.Update();

    /// <summary>Destroys the recycled and the preloaded effects.</summary>
    public void Reset() => pool.Reset();

    /// <summary>Destroys the preloaded effects, the scene effects of other dungeons and most recycled effects.</summary>
    public void ClearWhenSwitchingScene(int newDupID) => pool.ClearWhenSwitchingScene(newDupID);

    /// <param name="preloadType">0 at the login, 1 when the scripts post ENTER_GAME_MSG.</param>
    public void LoadPreloadEffect(uint preloadType)
    {
        foreach (var row in FxTable.GetPreloadFxEcontList() ?? [])
        {
            if (row.preloadType != preloadType || row.preloadName is not { Length: > 0 } name) continue;
            pool.Preload(GetEffectCustomId(name), name);
        }
    }

    public void Destroy()
    {
        busHandlers.Remove();
        roots.Destroy();
        pool.Destroy();
        Shared.Forget<EffectManager>();
    }

    /// <param name="runTime">Seconds; 0 or less plays until stopped.</param>
    public SceneObject? CreateSkillEffect(string? effectName, int importantLevel, float delayTime, float runTime) =>
        LeaseSkillEffect(effectName, importantLevel, delayTime, runTime).Object;

    /// <summary>An effect on a model that the UI previews.</summary>
    public SceneObject? CreatePreRenderModelEffect(string? effectName, int importantLevel, float delayTime, float runTime) =>
        Configure(RequestByName(effectName, delayTime), EffectType.UI, importantLevel, delayTime, runTime)?.ParnentGameObject;

    /// <summary>An endless effect that belongs to the current dungeon.</summary>
    public EffectRes? CreateSceneEffect(string? effectName, Vector3 position, Vector3 scale, Quaternion rotation)
    {
        if (Configure(RequestByName(effectName, null), EffectType.Scene, 1, 0, -1) is not { } effect) return null;
        effect.DupID = LevelManager.Instance.CurrentDupID;
        effect.SetPosition(position);
        effect.SetScale(scale);
        effect.SetRotation(rotation);
        return effect;
    }

    /// <param name="effectName">Used only if the id has no row in the UI effect table.</param>
    [ForScripts]
    public SceneObject? CreateUIEffect(int id, string? effectName, Vector2 position, int depth, float delayTime, float runTime)
    {
        if (RequestUI(id, parent: null, depth, effectName) is not { } effect) return null;
        effect.PlayDelayTime = delayTime;
        effect.PlayLastTime = runTime;
        effect.SetPosition(position.X, position.Y);
        return effect.ParnentGameObject;
    }

    /// <param name="x">Overrides the row's offset from its anchor, as does <paramref name="y"/>.</param>
    [ForScripts]
    public SceneObject? CreateUIEffect(int id, float? x = null, float? y = null, int? sortingOrder = null) =>
        RequestAtRow(id, x, y, parent: null, sortingOrder)?.ParnentGameObject;

    /// <inheritdoc cref="FxTable.GetFxPos"/>
    [ForScripts]
    public EffectRes? CreateUIEffect(int id, uint anchorType, float posx, float posy, bool autoResolution) =>
        Move(RequestUI(id, roots.effectRootTransform, null), FxTable.GetFxPos(anchorType, posx, posy, autoResolution));

    /// <param name="x">Overrides the row's offset from its anchor, as does <paramref name="y"/>.</param>
    public EffectRes? CreateUIEffect2(int id, float? x = null, float? y = null, int? sortingOrder = null)
    {
        if (FindRow(id) is not { } row) return null;
        var effect = RequestUI(id, roots.effectRootTransform, sortingOrder ?? (int)row.level);
        effect?.SetPosition(new Vector3(FxTable.ChangeInfoToPos(row, x, y), UIDepth));
        return effect;
    }

    /// <param name="x">A screen coordinate, like <paramref name="y"/>; the row's anchor is not added.</param>
    public EffectRes? CreateUIEffect3(int id, float? x = null, float? y = null, int? sortingOrder = null)
    {
        if (FindRow(id) is not { } row) return null;
        var effect = RequestUI(id, roots.effectRootTransform, sortingOrder ?? (int)row.level);
        effect?.SetPosition(x, y);
        return effect;
    }

    /// <summary>An effect that <see cref="SetMainUIEffectActive"/> shows and hides.</summary>
    public EffectRes? CreateMainUIEffect(int id, uint anchorType, float posx, float posy, bool autoResolution)
    {
        var effect = RequestUI(id, roots.mainUIEffectRootTransform, null);
        return MarkMainUI(Move(effect, FxTable.GetFxPos(anchorType, posx, posy, autoResolution)));
    }

    /// <inheritdoc cref="CreateMainUIEffect(int, uint, float, float, bool)"/>
    [ForScripts]
    public SceneObject? CreateMainUIEffect(int id, float? x = null, float? y = null, int? sortingOrder = null) =>
        MarkMainUI(RequestAtRow(id, x, y, roots.mainUIEffectRootTransform, sortingOrder))?.ParnentGameObject;

    /// <param name="callBack">Receives the id and the name once the effect has loaded, which may be within this call.</param>
    [ForScripts]
    public SceneObject? CreateUIEffectWithCallBack(int id, BaseDelegate<int, string>? callBack)
    {
        if (RequestAtRow(id, null, null, parent: null, null) is not { } effect) return null;
        effect.SetPlayingCallBack(callBack);
        if (effect.IsLoaded) effect.NotifyPlaying();
        return effect.ParnentGameObject;
    }

    /// <summary>An effect that moves with a UI element and is clipped to an area of the screen.</summary>
    public EffectRes? CreateDynamicUIEffect(Transform? parent, Rect? area, int id, int? sortingOrder = null)
    {
        if (FindRow(id) is not { } row || parent == null) return null;
        if (RequestUI(id, parent, sortingOrder ?? (int)row.level) is not { } effect) return null;
        effect.IsDynamic = true;
        effect.SetArea(area);
        effect.SetLocalPosition(0, 0);
        return effect;
    }

    [ForScripts]
    public void StopEffect(EffectRes? item)
    {
        if (item != null) pool.RecycleEffect(item);
    }

    /// <param name="go">The object that a request returned.</param>
    [ForScripts]
    public void StopEffect(SceneObject? go)
    {
        if (go != null) pool.RecycleEffect(go);
    }

    /// <summary>Destroys an effect instead of keeping it for reuse.</summary>
    public void DestoryEffect(SceneObject? go) // sic
    {
        if (go != null) pool.DestroyEffect(go);
    }

    public void SetUsingEffectShow(bool toShow) => pool.SetUsingEffectShow(toShow);

    [ForScripts]
    public void SetMainUIEffectActive(bool active) => roots.mainUIEffectRootTransform.Object.Active = active;

    /// <summary><see cref="CreateSkillEffect"/> for a caller that goes on moving the effect, or stops it later.</summary>
    internal EffectLease LeaseSkillEffect(string? effectName, int importantLevel, float delayTime, float runTime) =>
        new(Configure(RequestByName(effectName, delayTime), EffectType.Actor, importantLevel, delayTime, runTime));

    static UIFxECont? FindRow(int id)
    {
        var row = FxTable.GetBaseInfoByTypeID(id);
        if (row == null) CustomDebug.LogError($"[资源] 在表格中找不到UI特效信息. （id:{id}）");
        return row;
    }

    static EffectRes? Configure(EffectRes? effect, EffectType type, int importantLevel, float delayTime, float runTime)
    {
        if (effect == null) return null;
        effect.Type = type;
        effect.LOD = importantLevel;
        effect.PlayDelayTime = delayTime;
        effect.PlayLastTime = runTime;
        return effect;
    }

    static EffectRes? Move(EffectRes? effect, Vector2 position)
    {
        effect?.SetPosition(position.X, position.Y);
        return effect;
    }

    static EffectRes? MarkMainUI(EffectRes? effect)
    {
        if (effect != null)
        {
            effect.IsDynamic = false;
            effect.IsMainUIEffect = true;
        }
        return effect;
    }

    void OnEnterGame(string command)
    {
        if (command == NoticeCommand.ENTER_GAME_MSG) LoadPreloadEffect(PreloadOnEnterGame);
    }

    /// <summary>Names get negative ids, which cannot collide with the table's.</summary>
    int GetEffectCustomId(string name)
    {
        if (!effectCustomIdDict.TryGetValue(name, out var id)) effectCustomIdDict[name] = id = --effectCustomId;
        return id;
    }

    EffectRes? RequestByName(string? name, float? delay) =>
        name == null ? null : pool.GetEffectItem(GetEffectCustomId(name), name, delay);

    /// <param name="parent">Null leaves the effect where it is.</param>
    /// <param name="sortingOrder">Null keeps the effect's order.</param>
    EffectRes? RequestUI(int id, Transform? parent, int? sortingOrder, string? name = null)
    {
        if (pool.GetEffectItem(id, name) is not { } effect) return null;
        effect.Type = EffectType.UI;
        if (parent != null) effect.SetParent(parent);
        effect.SetScale(UIRoot.ScaleFactorBaseOn720);
        effect.SetUIFXDepth(sortingOrder);
        effect.SetPlayingCallBack(null);
        return effect;
    }

    EffectRes? RequestAtRow(int id, float? x, float? y, Transform? parent, int? sortingOrder) =>
        FxTable.GetBaseInfoByTypeID(id) is { } row
            ? Move(RequestUI(id, parent, sortingOrder), FxTable.ChangeInfoToPos(row, x, y))
            : null;
}
