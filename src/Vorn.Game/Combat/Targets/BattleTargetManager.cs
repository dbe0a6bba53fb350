using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Decides and remembers whom the local player fights, and draws the ring under that actor. This class connects the bus, the
/// server and the other managers to the classes that do the work; README.md lists them. Returned lists are reused by the next
/// query.
/// </summary>
public sealed class BattleTargetManager
{
    readonly GameTargetWorld world = new();
    readonly MaliceLists malice;
    readonly TargetRules rules;
    readonly TargetSearch search;
    readonly TargetSelection selection;
    readonly TabCycle tabs;
    readonly TargetPicker picker;
    readonly TargetSettings settings;
    readonly EnemyBarList bars;
    readonly BusHandlers busHandlers, tablesLoadedHandler;
    readonly MessageHandlers serverHandlers;
    SelectTargetDrawer? selectTargetDrawer;

    public BattleTargetManager()
    {
        malice = new MaliceLists(
            world, MaliceMessagePost, static actor => OverHeadManager.Instance.ResetNameByMaliceActor(actor));
        rules = new TargetRules(world, malice);
        search = new TargetSearch(world, rules, malice);
        selection = new TargetSelection(world, rules, search, static () => JumpPointManager.Instance.Stop());
        tabs = new TabCycle(world, rules, search);
        picker = new TargetPicker(world, rules, selection, tabs);
        settings = new TargetSettings(rules, search, selection);
        bars = new EnemyBarList(world);
        busHandlers = new BusHandlers
        {
            Messages =
            [
                (ENotificationInfo.changeTargetType, ChangeFixedTargetType),
                (ENotificationInfo.atkmodechange, OnAtkModeChange),
                (ENotificationInfo.atkPolicychange, OnAtkPolicychange),
            ],
        };
        tablesLoadedHandler = new BusHandlers { Commands = [(NoticeCommand.LuaTableAllLoaded, InitConst)] };
        serverHandlers = new MessageHandlers(
            (EProtocol.AtkMaliceListPush, OnAtkMaliceListPush),
            (EProtocol.DefMaliceListPush, OnDefMaliceListPush),
            (EProtocol.AddAtkMaliceRsp, OnAddAtkMaliceRsp),
            (EProtocol.AddDefMaliceRsp, OnAddDefMaliceRsp));
    }

    /// <summary>The class of an actor as a target.</summary>
    public enum ETargetType
    {
        Boss,
        Monster,
        SameGuildOrTeam,
        DifGuildAndTeam,
        RedName,

        /// <summary>No actor is ever given this class.</summary>
        DifInvadeSide,
        InvadeTarget,
        DefenseTarget,
        None,

        /// <summary>As a filter, accepts every class.</summary>
        Ignore,
    }

    /// <summary>Restricts the automatic choice to one kind of actor.</summary>
    public enum EFixedTargetType
    {
        none,
        player,
        monster,
    }

    public static BattleTargetManager Instance => Shared.Of<BattleTargetManager>();

    public EAttackPolicy AttackPolicy => rules.Policy;

    /// <summary>A selected NPC, or a selected player whom the policy protects.</summary>
    public Actor? HarmlessTarget => selection.Harmless;

    public Actor? LockedTarget => IfAlive(selection.Locked);

    /// <summary>The actor picked by a tap or the tab key.</summary>
    public Actor? GetManualTarget => IfAlive(selection.HandPicked);

    /// <summary>The actors that got a life bar in the last <see cref="FindClosestEnemysToPlayer"/>.</summary>
    public List<Actor> GetShowTargets => bars.Shown;

    /// <summary>The actors that lost their life bar in the last <see cref="FindClosestEnemysToPlayer"/>.</summary>
    public List<Actor> GetHideTargets => bars.Hidden;

    static NotificationManager Bus => NotificationManager.Instance;

    public void Init()
    {
        TargetSettings.UseDefaultTimes();
        busHandlers.Register();
        tablesLoadedHandler.Register();
        serverHandlers.Register();
    }

    public void InitConst(string name)
    {
        if (name != NoticeCommand.LuaTableAllLoaded) return;
        settings.ReadConstants();
        tablesLoadedHandler.Remove();
    }

    public void Destroy()
    {
        busHandlers.Remove();
        tablesLoadedHandler.Remove();
        serverHandlers.Remove();
        selectTargetDrawer?.Destroy();
        Shared.Forget<BattleTargetManager>();
    }

    /// <summary>Drops all targets and the scripts' attack order. The malice lists stay.</summary>
    public void LeaveScene()
    {
        search.AttackOrder = null;
        ClearSelectTarget();
    }

    /// <summary>Drops the fixed-target mode, which the scripts have set for the role that signs out.</summary>
    internal void ResetRole() => selection.Mode = EFixedTargetType.none;

    public void ClearSelectTarget()
    {
        selection.Clear();
        tabs.Clear();
    }

    public void Update()
    {
        selection.Update();
        if (selection.Marked is { } marked) DrawRing(marked);
        UpdateMalicTarget();
        WorshipManager.Instance.UpdateSelecActor();
    }

    internal void DrawRing(Actor actor)
    {
        if (selectTargetDrawer == null) (selectTargetDrawer = new SelectTargetDrawer()).ResetData();
        selectTargetDrawer.DrawTarget(actor);
    }

    // The current targets.

    /// <summary>Returns the actor to fight: the locked target, else the temporary one.</summary>
    public Actor? GetTarget() => LockedTarget ?? GetTempTarget();

    public Actor? GetTempTarget() => IfAlive(selection.Temporary);

    /// <summary>Returns the actor that the interface shows as selected.</summary>
    public Actor? GetTargetBySort() =>
        GetManualTarget ?? GetTarget() ?? WorshipManager.Instance.currentSelectActor ?? HarmlessTarget;

    public void ChangeTempTarget(Actor? actor) => selection.SetTemporary(actor);

    /// <summary>Finds the best target now and locks it.</summary>
    public void SetLocketTarget() // sic
    {
        selection.UpdateTemporary(selection.Mode);
        selection.LockTemporary();
    }

    public void UpdateNormalTempTarget() => selection.UpdateTemporary(EFixedTargetType.none);

    public void UpdatePlayerTempTarget() => selection.UpdateTemporary(EFixedTargetType.player);

    public void UpdateMonsterTempTarget() => selection.UpdateTemporary(EFixedTargetType.monster);

    // Settings from the scripts.

    /// <param name="content">Target classes by priority, such as "[0,1,4]". An empty list restores the policy's order.</param>
    public void OnAtkPolicychange(int id, object? content) => settings.SetAttackOrder(id, content);

    /// <param name="content">An <see cref="EAttackPolicy"/> as a number.</param>
    public void OnAtkModeChange(int id, object? content) => settings.SetPolicy(id, content);

    /// <summary>Also switches automatic battle on, and posts the number of candidates that the new mode has.</summary>
    /// <param name="content">An <see cref="EFixedTargetType"/> as a number.</param>
    public void ChangeFixedTargetType(int id, object? content)
    {
        if (TargetSettings.ReadInteger(id, content) is not { } mode) return;
        search.AttackOrder = null;
        ClearSelectTarget();
        if (world.Player is { } player)
        {
            player.aiAgent?.ResetSkill();
            StaticModuleFunc.ChangeAIState(true);
        }
        selection.Mode = (EFixedTargetType)mode;
        Bus.PostMessage(ENotificationInfo.ClickCount2Lua, GetTypeCount(mode));
    }

    // Relations between actors.

    /// <inheritdoc cref="TargetRules.CompareGroups"/>
    public int IsTheSameCamp(int a, int b) => TargetRules.CompareGroups(a, b);

    /// <inheritdoc cref="TargetRules.CompareGroups"/>
    public int IsTheSameGuild(long a, long b) => TargetRules.CompareGroups(a, b);

    /// <inheritdoc cref="TargetRules.CompareGroups"/>
    public int IsTheSameTeam(long a, long b) => TargetRules.CompareGroups(a, b);

    public bool IsSameInvadeside(int a, int b) => TargetRules.IsSameInvasionSide(a, b);

    public bool IsRedName(Actor actor) => rules.IsRedName(actor);

    public bool CanSelectRedNameInCurDupType() => rules.CanSelectRedName;

    /// <inheritdoc cref="TargetRules.Classify"/>
    public ETargetType GetActorType(Actor targetActor, Actor refActor) => rules.Classify(targetActor, refActor);

    /// <inheritdoc cref="TargetRules.KindFits"/>
    public bool CanTargetTypeAllow(ETargetType targetType, Actor? actor) => rules.KindFits(targetType, actor);

    /// <inheritdoc cref="TargetRules.Allows"/>
    public bool IsActorTypeAllowedToBeChoosed(Actor? actor) => rules.Allows(actor); // sic

    public bool IsActorIDAvalableUnderPolicy(uint id) => id != 0 && rules.Allows(ActorManager.Instance.GetActorByUID(id)); // sic

    public bool IsActorTypeAllowedToBeClick(Actor? actor) =>
        actor?.ActData?.ActorType is EActorType.Npc or EActorType.Collection or EActorType.Stone || rules.Allows(actor);

    // Searches.

    /// <summary>Returns the number of levels in the policy's own priority order.</summary>
    public int GetCurrentIndex() => rules.BuiltInOrder.Length;

    /// <inheritdoc cref="TargetSearch.Pool"/>
    public List<Actor> FindActorsCanBeSelList() => search.Pool();

    public List<Actor> FindActorsByType(ETargetType targetType, Actor refActor, List<Actor> actors, List<Actor> outputList) =>
        search.FillWithClass(targetType, refActor, actors, outputList);

    /// <summary>Like <see cref="FindActorsByType"/>, but appends to the output.</summary>
    public List<Actor> NextFindActorsByTyper( // sic
        ETargetType targetType, Actor refActor, List<Actor> actors, List<Actor> outputList) =>
        search.AppendClass(targetType, refActor, actors, outputList);

    public void List2Type(EActorType actorType, List<Actor>? actors, List<Actor> outputList)
    {
        if (actors != null) TargetSearch.FillWithKind(actorType, actors, outputList);
    }

    /// <inheritdoc cref="TargetSearch.HighestPriority(out int, int, Actor)"/>
    /// <param name="actor">The actor whose enemies are wanted; null for the local player.</param>
    public List<Actor>? FindHighestPriorityActors(out int resultLevel, int banLevel = 0, Actor? actor = null)
    {
        resultLevel = 0;
        return (actor ?? world.Player) is { } reference ? search.HighestPriority(out resultLevel, banLevel, reference) : null;
    }

    public List<Actor> FindHighestPriorityActorsByAttrackOrder( // sic
        out int resultLevel, List<Actor> canBeSelList, int banLevel, Actor actor) =>
        search.ByAttackOrder(out resultLevel, canBeSelList, banLevel, actor);

    /// <param name="dis">The radius in metres; -1 for the map's seek radius.</param>
    public Actor? FindClosestEnemyToPlayer(Actor player, List<Actor>? toFindCollection, float dis = -1) =>
        toFindCollection == null ? null : TargetSearch.Nearest(player, toFindCollection, dis == -1 ? world.SeekRadius : dis);

    /// <summary>Returns whether a search for the class finds the actor; never for a player on the defence malice list.</summary>
    public bool InFindTarget(ETargetType targetType, Actor actor) =>
        world.Player is { } player && !ActorInMalice(actor) && search.OfClass(targetType, player).Contains(actor);

    /// <param name="targetType">An <see cref="EFixedTargetType"/>.</param>
    public int GetTypeCount(int targetType) =>
        world.Player is { } player ? search.Count((EFixedTargetType)targetType, player) : 0;

    /// <summary>Updates <see cref="GetShowTargets"/> and <see cref="GetHideTargets"/>.</summary>
    public void FindClosestEnemysToPlayer() // sic
    {
        if (world.Player is not { } player) return;
        bars.Update(player, search.HighestPriority(player), GetTargetBySort(), App.Current.Clock.RealTime);
    }

    public void ClearEnemyTarget() => bars.ClearChanges();

    // Selection by hand.

    /// <summary>An unknown uid changes nothing.</summary>
    public void HandSelectLockedTarget(uint uid)
    {
        if (ActorManager.Instance.GetActorByUID(uid) is { } actor) HandSelectLockedTarget(actor);
    }

    /// <param name="actor">Null drops the hand selection.</param>
    public void HandSelectLockedTarget(Actor? actor) => picker.Pick(actor);

    /// <summary>Reports a tapped player, boss, collection point or stone to the scripts.</summary>
    public void HandSelectLockedTargetMsg(Actor? actor)
    {
        if (actor?.ActData == null || TargetReports.Click(world, actor) is not { } report) return;
        Bus.PostMessage(ENotificationInfo.ClickActor2Lua, report);
    }

    public void OnSelectNPC(Actor npc) => picker.PickNpc(npc);

    public void DoSelectNpc(Actor actor) => picker.ClickNpc(actor);

    public void OnSelectOtherPlayer(Actor actor) => selection.PickHarmless(actor);

    /// <summary>Moves the selection on to the next candidate.</summary>
    public void TabChangeLockedTarget() => picker.PickNext();

    /// <summary>Returns true when there are too few monsters to switch between.</summary>
    public bool TabTip() => world.Player is { } player && search.OfClass(ETargetType.Monster, player).Count < 2;

    public void ClearOutTimeTab() => tabs.RemoveTimedOut();

    public void AddToTabList(Actor actor) => tabs.Visit(actor);

    public List<Actor>? FilterActorsByTabList(List<Actor>? list) => list == null ? null : tabs.RemoveVisited(list);

    /// <inheritdoc cref="TabCycle.NextAfter"/>
    public Actor? FindNextEnemyToPlayer(List<Actor>? list, Actor excludeTarget) =>
        list == null ? null : TabCycle.NextAfter(list, excludeTarget);

    // Malice lists.

    [MethodImpl(CodePatch.Replaceable)]
    public void OnAtkMaliceListPush(int id, byte[] body) =>
        malice.Replace(isAttackList: true, ProtobufTool.PDeserialize<AtkMaliceListPush>(body).maliceList);

    [MethodImpl(CodePatch.Replaceable)]
    public void OnDefMaliceListPush(int id, byte[] body) =>
        malice.Replace(isAttackList: false, ProtobufTool.PDeserialize<DefMaliceListPush>(body).maliceList);

    [MethodImpl(CodePatch.Replaceable)]
    public void OnAddAtkMaliceRsp(int id, byte[] body) =>
        malice.AddOrRenew(isAttackList: true, ProtobufTool.PDeserialize<AddAtkMaliceRsp>(body).data);

    [MethodImpl(CodePatch.Replaceable)]
    public void OnAddDefMaliceRsp(int id, byte[] body) =>
        malice.AddOrRenew(isAttackList: false, ProtobufTool.PDeserialize<AddDefMaliceRsp>(body).data);

    public void MaliceMessagePost(bool atk, MaliceTarget maliceTarget) =>
        Bus.PostMessage(ENotificationInfo.BattleLog, TargetReports.BattleLog(atk, maliceTarget));

    public void UpdateMalicTarget() => malice.RemoveExpired(); // sic

    /// <inheritdoc cref="MaliceLists.GetTarget"/>
    public Actor? GetMaliceTarget() => malice.GetTarget();

    /// <summary>Returns whether the actor is on the defence malice list.</summary>
    public bool ActorInMalice(Actor? actor) => actor?.ActData is { } data && malice.IsAggressor(data.PlayerID);

    public bool ContainMalice(MaliceTarget maliceTarget) => malice.IsAggressor(maliceTarget.playerId);

    /// <inheritdoc cref="MaliceLists.ActorOf"/>
    public Actor? GetActorByMaliceTarget(MaliceTarget maliceTarget) => malice.ActorOf(maliceTarget);

    static Actor? IfAlive(Actor? actor) => actor.IsAlive() ? actor : null;

    /// <summary>An entry of a malice list.</summary>
    public sealed class MaliceTarget
    {
        public long playerId;

        /// <summary>Server time in seconds.</summary>
        public int endTime;

        public string? nick;
    }
}
