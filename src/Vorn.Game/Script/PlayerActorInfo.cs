using System.Globalization;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>The role that is signed in. The scripts read this very object and write most of it.</summary>
public sealed class PlayerActorInfo
{
    [ForScripts] public long lastExp;
    [ForScripts] public uint playeruid;
    [ForScripts] public int LastLevel;
    [ForScripts] public long DBID;
    [ForScripts] public int roleType;

    /// <summary>The title's sprite; none or empty without a title.</summary>
    [ForScripts] public string? titleName;
    [ForScripts] public int honorID;
    [ForScripts] public int createTime;
    [ForScripts] public int marryState;
    [ForScripts] public string? partnerName;
    public int serverId;

    int title, level;
    long exp;

    [ForScripts]
    public PlayerActorInfo() { }

    [ForScripts]
    public string? Name { get; set; }

    /// <summary>The name with the title in front, for rich texts. Set, it is the plain name.</summary>
    [ForScripts]
    public string? NickName
    {
        // A picture in a text says how many characters stand between its brackets: here 9 and the sprite's name.
        get => string.IsNullOrEmpty(titleName)
            ? Name
            : $"<color=#ffffff>[{titleName.Length + 9:D3}#01#{titleName}#s]{Name}</color>";
        set => Name = value;
    }

    /// <summary>A title that the table doesn't know leaves the sprite of the last one.</summary>
    [ForScripts]
    public int titleId
    {
        get => title;
        set
        {
            title = value;
            if (TitleTable.IsContainTitleData(value)) titleName = TitleTable.GetTitleDataStringByID(value, "sprite");
        }
    }

    [ForScripts]
    public int Level
    {
        get => level;
        set => (LastLevel, level) = (level, value);
    }

    [ForScripts]
    public int BabyId { get; set; }

    [ForScripts]
    public string STRDBID => DBID.ToString(CultureInfo.InvariantCulture);

    /// <summary>Not for scripts to change.</summary>
    [ForScripts]
    public int Sex { get; internal set; }

    [ForScripts]
    public void SetExp(long val)
    {
        if (val == exp) return;
        (lastExp, exp) = (exp, val);
        NotificationManager.Instance.PostCommand(NoticeCommand.PlayerExpChange);
    }

    [ForScripts]
    public long GetExp() => exp;
}
