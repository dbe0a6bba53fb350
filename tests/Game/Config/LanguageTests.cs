/*
 * Checks how the game chooses its language and what a change of language does to localised files,
 * fonts and cached texts. Load puts three small tables into the stage's package, loads them and
 * then has the language manager choose, so a test stores the player's preference before calling
 * it. Change posts the notification that carries a new language id, and the tests call Init on the
 * manager before they use it.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;

namespace Vorn.Game.Tests;

public sealed class LanguageTests : IDisposable
{
    readonly TableStage stage = new();

    static MultiLanguageManager Languages => MultiLanguageManager.Instance;

    public void Dispose() => stage.Dispose();

    // English is the default, Japanese is not selectable, and the device language is Simplified Chinese.
    [Theory]
    [InlineData(3, 2, 3, "ui_en", 1.2f, 3)]
    [InlineData(4, 2, 2, "ui_tc", 1, 2)]
    [InlineData(null, 2, 2, "ui_tc", 1, 2)]
    [InlineData(null, 4, 3, "ui_en", 1.2f, 3)]
    [InlineData(99, null, 3, "ui_en", 1.2f, 3)]
    [InlineData(-2, 2, 0, "ui", 1, -2)]
    public void Language_priority_is_player_then_device_then_table_default(
        int? saved, int? device, int language, string folder, float scale, int savedThen)
    {
        // The saved choice must be in the preferences before Load, which makes the selection. With
        // 4 saved and the device mapped to 2, the forbidden 4 is passed over, language 2 with
        // folder ui_tc results, and 2 replaces 4 in the preferences. A saved -2 stays as it is and
        // gives language 0 with the plain folder ui.
        var key = Languages.GetCurLanguageString();
        if (saved is { } choice) stage.Game.App.Preferences.SetInt(key, choice);
        Load(device);
        Assert.Equal(language, (int)Languages.curLanguage);
        Assert.Equal((folder, scale), (Languages.GetDependUIFolderName(), Languages.GetTextScalingRatio()));
        Assert.Equal(savedThen, stage.Game.App.Preferences.GetInt(key, -1));
        // A stored choice that survived expects an empty short name; a replaced or newly stored
        // one expects the folder's suffix, such as _tc from ui_tc.
        Assert.Equal(saved == savedThen ? "" : folder[2..], Languages.GetPrefUsingLanguageShortName());
    }

    [Fact]
    public void Some_files_have_localised_variants()
    {
        stage.Game.App.Preferences.SetInt(Languages.GetCurLanguageString(), 1);
        Load(device: null);
        // The row for logo lists language 1, but that language has an empty depName, and no
        // variant is reported.
        Assert.False(Languages.IsExistOtherLanguageVersion("logo"));
        Languages.Init();
        Change(3);
        Assert.True(Languages.IsExistOtherLanguageVersion("logo"));
        Assert.False(Languages.IsExistOtherLanguageVersion("map"));
        // Only 1 and 3 are listed for logo, so language 2 has no variant of it.
        Change(2);
        Assert.Equal((false, true), (Languages.IsExistOtherLanguageVersion("logo"), Languages.IsChinese()));
    }

    [Fact]
    public void Language_change_drops_only_localised_fonts()
    {
        // The table lists fnt_special for language 2 and has no row for fnt_main. Switching from
        // the default 3 to 2 must therefore remove just the second font's loader.
        string[] fonts = [PathManager.UIFontPath("fnt_main"), PathManager.UIFontPath("fnt_special")];
        Load(device: null);
        Languages.Init();
        foreach (var font in fonts) FontLab.Instance.RequestRes(font, null);
        Change(2);
        Assert.Equal([true, false], fonts.Select(static font => FontLab.Instance.GetResLoader(font) != null));
    }

    [Fact]
    public void Texts_are_fetched_again_after_a_language_change()
    {
        var lookups = 0;
        // The counter in the text shows which fetch produced it. It does not advance for id 8, so
        // the 2 expected at the end counts fetches of id 7 alone.
        Shared.Of<ScriptTables>().Text = (table, id) => id == 8 ? "" : $"{table}:{id}:{++lookups}";
        Assert.Equal(["1:7:1", "1:7:1", "", ""], new[] { 7, 7, 8, 8 }.Select(TextTable.GetTextByID));
        Languages.Init();
        Change(2);
        Assert.Equal("1:7:2", TextTable.GetTextByID(7));
    }

    [Fact]
    public void Name_length_of_a_character_comes_from_its_last_row()
    {
        stage.Put(new NameByteECont_Assemble
        {
            nameByteEContList = { new NameByteECont { word = "é", wordNum = 2 }, new NameByteECont { word = "é", wordNum = 1 } },
        });
        stage.Load(NameByteTable.LoadData);
        // The later row replaces the earlier, so é counts 1 and not 2; the unlisted e gives 0.
        Assert.Equal([1u, 0u], new[] { "é", "e" }.Select(NameByteTable.GetWordNumByString));
    }

    /// <summary>
    /// The cast fixes the payload's type: without it an int would be boxed, which cannot be unboxed
    /// as a double.
    /// </summary>
    static void Change(int language) =>
        NotificationManager.Instance.PostMessage(ENotificationInfo.ChangeLanguage, (double)language);

    void Load(int? device)
    {
        stage.Put(new MultiLanguageECont_Assemble
        {
            multiLanguageEContList =
            {
                new MultiLanguageECont { id = 1, depName = "" },
                new MultiLanguageECont { id = 2, depName = "_tc" },
                new MultiLanguageECont { id = 3, depName = "_en", isDefault = 1, fontScale = 1.2f },
                new MultiLanguageECont { id = 4, depName = "_jp", forbidden = 1 },
            },
        });
        var codes = new SystemLanCodeECont_Assemble();
        var simplified = (uint)DeviceLanguage.ChineseSimplified;
        // Without a device value the code table stays empty and the device language maps to no
        // language id.
        if (device is { } id) codes.systemLanCodeEContList.Add(new SystemLanCodeECont { id = simplified, languageId = id });
        stage.Put(codes);
        stage.Put(new DiffLanguageResECont_Assemble
        {
            diffLanguageResEContList =
            {
                new DiffLanguageResECont { filename = "logo", language = "1,3" },
                new DiffLanguageResECont { filename = "fnt_special", language = "2" },
            },
        });
        // The loads are chained so that the table of localised files is complete before the
        // language table; both take callbacks without arguments, hence the explicit true.
        stage.Load(finish => DiffLanguageResTable.LoadData(() => MultiLanguageTable.LoadData(() => finish(true))));
        Languages.SetMultiLanguageInfo();
    }
}
