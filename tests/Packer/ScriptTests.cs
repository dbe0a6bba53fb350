/*
 * Checks which references in Lua scripts make a publish run report a problem. The constructor
 * fills a workspace with one script of valid but awkward references and with the files it relies
 * on; the tests then change that script or add an earlier one, and read the problems that Publish
 * returns. xUnit creates a new instance for each case, so files written by one case are not seen
 * by the next.
 */
namespace Vorn.Packing.Tests;

public sealed class ScriptTests : IDisposable
{
    // Contains no mistake. What a test appends begins in line 10.
    const string Script = """
        --[[ Formerly:
        require("pages/old") ]]
        local screen, texts = require("ui/screen"), require "text_data"
        local features = { "pages/notes", "pages/", "rtex_main/chat" }
        for _, name in ipairs(features) do require("pages/" .. name) end -- not require("pages/older")
        function texts:open() screen.open("notes_view", function() self:attach("notes_view") end) end
        MissingWhileItIsPacked.Run()
        local place, image = "ui/valley", { sprite = "ui/valley" }
        if pcall(require, "ui/extras") then screen.show(tr("notes.part" .. 1)) end

        """;

    readonly PackWorkspace workspace = new();

    public ScriptTests()
    {
        // Script requires ui/screen and opens notes_view, so these files keep the unchanged script
        // free of problems. Neither text_data nor ui/extras, which is required through pcall, has
        // a file here, and neither may be reported.
        workspace.Write("Content/lua/ui/screen.lua", "return {}");
        workspace.Write("Content/lua/pages/notes.lua", Script);
        workspace.Write("Content/a.texts", "notes.title \"笔记\" \"Notes\"");
        workspace.Write("Content/ui/groupconfig/notes_view.UIGroupVO.json", "{}");
    }

    public void Dispose() => workspace.Dispose();

    IReadOnlyList<Problem> Publish() => PublishRun.Run(workspace.Sources, workspace.Output, TimeProvider.System).Problems;

    [Theory]
    [InlineData("local = 1", "<name> expected near '='")]
    [InlineData("require(\"pages/ntoes\")", "There is no script 'pages/ntoes'.")]
    [InlineData("require 'ntoes'", "There is no script 'ntoes'.")]
    [InlineData("features = { \"pages/ntoes\" }", "There is no script 'pages/ntoes'.")]
    [InlineData("screen.replace_all(\"ntoes_view\")", "There is no panel 'ntoes_view'.")]
    [InlineData("home:attach(\"ntoes_view\")", "There is no panel 'ntoes_view'.")]
    public void Script_that_would_stop_every_client_is_refused(string line, string error)
    {
        workspace.Write("Content/lua/pages/notes.lua", Script + line);
        var problem = Assert.Single(Publish());
        Assert.Equal(("lua/pages/notes.lua", 10, error), (problem.Path, problem.Line, problem.Text));
    }

    [Fact]
    public void Earlier_script_may_require_one_of_the_content()
    {
        workspace.Write("Earlier/lua/lua_enter.lua", "require('pages/notes')\nrequire('text_data')");
        Assert.Empty(Publish());
        // The first line still resolves to a script under Content; only the second fails, at
        // column 9, where the quoted name starts after the eight characters of "require(".
        workspace.Write("Earlier/lua/lua_enter.lua", "require('pages/notes')\nrequire('pages/ntoes')");
        Assert.Equal("lua/lua_enter.lua:2:9: There is no script 'pages/ntoes'.", Assert.Single(Publish()).ToString());
    }
}
