/*
 * Draws the sign-in pages anew on each GUI pass and hands the player's actions to SignInFlow,
 * whose Step selects the page. The fields here hold only what was typed or picked; roles, notices
 * and progress are read from the flow every time, so no drawing method waits for an answer.
 * Controls report a press as their return value, and the action follows right there. Destroying
 * the component unregisters the flow's handlers and unloads the pictures.
 */
using System.Collections.Immutable;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>The login view, drawn by the immediate GUI until the scripts bring their own.</summary>
sealed class SignInPage : Component
{
    const string NameSetting = "sign_in_name";
    /// <summary>
    /// The number of slots on the role page. Four slots, 124 apart from 520 on, end at 1004, just
    /// above the notice at 1034.
    /// </summary>
    const int MaxRoles = 4;

    /// <summary>Of the careers, by their number from 1 on: what stands on their seal, and their name.</summary>
    static readonly ImmutableArray<(string Sign, string Name)> Careers =
        [("剑", "剑客"), ("术", "术士"), ("弓", "游侠"), ("医", "医师")];

    /// <summary>
    /// Index 0 belongs to the number 1, index 1 to the number 2.
    /// </summary>
    static readonly ImmutableArray<string> Sexes = ["男", "女"];

    readonly SignInLook look = new();
    readonly SignInFlow flow = new();
    string name = App.Current.Preferences.GetString(NameSetting, "");
    string password = "";
    string nick = "";
    /// <summary>
    /// Both count from 1, as they are sent to the server, so looking up their texts takes one off.
    /// </summary>
    int career = 1, sex = 1;

    public SignInStep Step => flow.Step;
    public string AccountName => name;
    public string Nick => nick;

    [ForScripts]
    public static void Open() => MainUpdate.Instance.AddComponent<SignInPage>();

    protected override void OnUpdate()
    {
        // The proposal is taken once and set back to null; otherwise it would overwrite on each
        // update what the player types.
        if (flow.ProposedName is { } proposed) (nick, flow.ProposedName) = (proposed, null);
        // The Enter key logs in and never registers.
        if (flow.Step == SignInStep.Account && App.Input.Typed.EndsWith('\r')) SignIn(register: false);
    }

    protected override void OnGui()
    {
        // Below the loading screen.
        App.Gui.Depth = 1;
        // Has to come before the other drawing calls, since it measures the screen by which they
        // are placed, and paints the background they lie on.
        look.Begin();
        switch (flow.Step)
        {
            case SignInStep.Account: DrawAccount(); break;
            case SignInStep.RoleChoice: DrawRoleChoice(); break;
            case SignInStep.RoleCreation: DrawRoleCreation(); break;
            default: DrawGame(); break;
        }
    }

    protected override void OnDestroyed()
    {
        flow.Close();
        look.Unload();
    }

    /// <summary>
    /// A number outside the table gets the nearest entry instead of an exception: 0 becomes 1 and
    /// reads index 0, while 9 becomes 4 and reads index 3.
    /// </summary>
    static (string Sign, string Name) CareerOf(AuthRoleInfo role) => Careers[Math.Clamp(role.career, 1, Careers.Length) - 1];

    /// <summary>
    /// The posted command is what brings SignInFlow back to its account step.
    /// </summary>
    static void Leave()
    {
        NotificationManager.Instance.PostCommand(NoticeCommand.ReEnterLoginScene);
        MainUpdate.Instance.ResetAccount(true);
    }

    void DrawAccount()
    {
        name = look.Field(new Rect(60, 1092, 290, 52), name, "账号");
        password = look.Field(new Rect(370, 1092, 290, 52), password, "密码", password: true);
        if (look.Button(160, 1160, "登录", !flow.Busy)) SignIn(register: false);
        if (look.Button(380, 1160, "注册", !flow.Busy)) SignIn(register: true);
        DrawNotice(1222, SignInLook.WornPaper, SignInLook.LightCinnabar);
    }

    void SignIn(bool register)
    {
        // The buttons are disabled while the flow is busy, but the Enter key is not, so the check
        // is needed here too.
        if (flow.Busy || name.Trim() == "" || password == "") return;
        // The name is stored before the server has judged it. The password is never stored.
        App.Preferences.SetString(NameSetting, name.Trim());
        Start(flow.SignIn(name.Trim(), password, register));
        // The task already holds its own reference to the password, so emptying the field doesn't
        // affect the request.
        password = "";
    }

    void DrawNotice(float y, Color waiting, Color problem) =>
        look.Write(new Rect(60, y, 600, 30), flow.Notice, 20, flow.Busy ? waiting : problem);

    void DrawRoleChoice()
    {
        look.Board("选择角色");
        // Slots past the end of the list invite to create a role: with two roles, those at 768 and
        // 892.
        for (var i = 0; i < MaxRoles; i++)
        {
            var slot = new Rect(80, 520 + (i * 124), 560, 112);
            if (i < flow.Roles.Count) DrawRole(slot, flow.Roles[i]);
            else DrawFreeSlot(slot);
        }
        DrawNotice(1034, SignInLook.WetInk, SignInLook.Cinnabar);
        if (look.Link(new Rect(260, 1076, 200, 40), "返回登录", SignInLook.WetInk)) Leave();
    }

    void DrawRole(Rect slot, AuthRoleInfo role)
    {
        var (sign, careerName) = CareerOf(role);
        look.Fill(slot, SignInLook.WornPaper);
        look.Seal(slot.X + 20, slot.Y + 22, 68, sign);
        look.WriteLeft(slot.X + 108, slot.Y + 20, role.nick ?? "", 26, SignInLook.Ink, bold: true);
        // A sex of 2 gives the second text, and any other value the first.
        var about = $"{role.level}级 · {careerName} · {Sexes[role.sex == 2 ? 1 : 0]}";
        look.WriteLeft(slot.X + 108, slot.Y + 58, about, 20, SignInLook.WetInk);
        if (look.Link(new Rect(slot.X + 320, slot.Y + 36, 70, 40), "删除", SignInLook.Cinnabar)) AskToDelete(role);
        if (look.Button(slot.X + 396, slot.Y + 36, "进入", !flow.Busy, 144)) flow.Enter(role);
    }

    void AskToDelete(AuthRoleInfo role) => MsgBoxManager.Instance.ShowMsgBox(new ShowMsgBoxReq
    {
        buttonCount = 2,
        title = "删除角色",
        content = $"确定要删除“{role.nick}”吗？\n删除后无法恢复。",
        clickCallback = button =>
        {
            // Only button 1 deletes; another number leaves the role alone.
            if (button == 1) flow.Delete(role);
        },
    });

    void DrawFreeSlot(Rect slot)
    {
        look.Fill(slot, SignInLook.WornPaper.WithAlpha(0.4f));
        look.Write(slot, "＋ 创建角色", 22, SignInLook.WetInk);
        if (look.Tapped(slot)) OpenCreation();
    }

    void OpenCreation()
    {
        // Keeps a name from an earlier visit to the page out of the new role.
        nick = "";
        flow.Step = SignInStep.RoleCreation;
    }

    void DrawRoleCreation()
    {
        look.Board("创建角色");
        for (var i = 1; i <= Careers.Length; i++)
        {
            // The cards start at 84, 224, 364 and 504. Each is 132 wide, which leaves gaps of 8.
            var card = new Rect(-56 + (i * 140), 536, 132, 184);
            var (sign, label) = Careers[i - 1];
            if (look.Choice(card, label, career == i, below: 52)) career = i;
            // Drawn after the card, whose fill would otherwise cover it.
            look.Seal(card.X + 28, card.Y + 26, 76, sign);
        }
        for (var i = 1; i <= Sexes.Length; i++)
        {
            // The two cards start at 84 and 364, and the second ends at 636 like the row of
            // careers above.
            if (look.Choice(new Rect(-196 + (i * 280), 738, 272, 60), Sexes[i - 1], sex == i)) sex = i;
        }
        nick = look.Field(new Rect(84, 828, 388, 56), nick, "角色名字");
        if (look.Button(492, 836, "随机", !flow.Busy, 144)) flow.ProposeName(career, sex);
        if (look.Button(240, 932, "创建", !flow.Busy && nick.Trim() != "", 240)) flow.Create(nick.Trim(), career, sex);
        DrawNotice(1026, SignInLook.WetInk, SignInLook.Cinnabar);
        // Without a role there is no choice page to go back to, so the link then leads to the
        // login page.
        var first = flow.Roles.Count == 0;
        if (!look.Link(new Rect(260, 1076, 200, 40), first ? "返回登录" : "返回", SignInLook.WetInk)) return;
        if (first) Leave();
        else flow.Step = SignInStep.RoleChoice;
    }

    void DrawGame()
    {
        // Nothing is drawn without a chosen role, as the rest of the view describes it.
        if (flow.Role is not { } role) return;
        look.Fill(new Rect(24, 24, 330, 92), SignInLook.Ink.WithAlpha(0.85f), 14);
        look.Seal(36, 36, 68, CareerOf(role).Sign);
        look.WriteLeft(120, 34, role.nick ?? "", 24, SignInLook.Paper, bold: true);
        look.WriteLeft(120, 70, $"{role.level}级", 20, SignInLook.WornPaper);
        var state = NetworkManager.Instance.IsConnect ? $"延迟 {NetworkStateManager.Instance.pingValue} ms" : "未连接";
        look.Write(new Rect(496, 34, 200, 30), state, 20, SignInLook.Ink, TextAnchor.MiddleRight);
        if (look.Button(160, 1120, "断线重连", NetworkManager.Instance.IsConnect)) NetworkStateManager.Instance.TryReconnect();
        if (look.Button(380, 1120, "返回登录")) Leave();
        look.Write(new Rect(60, 1200, 600, 30), "已进入Ardelune", 20, SignInLook.WornPaper);
    }
}
