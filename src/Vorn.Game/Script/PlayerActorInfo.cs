using System.Globalization;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>The logged-in role. The scripts access this instance directly and write most of its fields.</summary>
public sealed class PlayerActorInfo
{
    [ForScripts] public long lastExp;
    [ForScripts] public uint playeruid;
    [ForScripts] public int LastLevel;
    [ForScripts] public long DBID;
    [ForScripts] public int roleType;

    /// <summary>The title's sprite name; null or empty without a title.</summary>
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

    /// <summary>Gets the name as rich text, prefixed with the title's sprite. Sets the plain name.</summary>
    [ForScripts]
    public string? NickName
    {
        get => string.IsNullOrEmpty(titleName) ? Name : $"<color=#ffffff>{InlineImageTag.Of(titleName)}{Name}</color>";
        set => Name = value;
    }

    /// <summary>Setting an unknown title id keeps the previous title's sprite.</summary>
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
        set
        {
            LastLevel = level;
            level = value;
        }
    }

    [ForScripts]
    public int BabyId { get; set; }

    [ForScripts]
    public string STRDBID => DBID.ToString(CultureInfo.InvariantCulture);

    /// <summary>Read-only for scripts.</summary>
    [ForScripts]
    public int Sex { get; internal set; }

    [ForScripts]
    public void SetExp(long val)
    {
        if (val == exp) return;
        lastExp = exp;
        exp = val;
        NotificationManager.Instance.PostCommand(NoticeCommand.PlayerExpChange);
    }

    [ForScripts]
    public long GetExp() => exp;
}
