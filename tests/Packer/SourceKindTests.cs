/*
 * Checks how each kind of source file is turned into packed output: shaders, atlases, SVG and PNG
 * images, bundle folders, plain files and data tables. A test writes sources into a temporary
 * workspace and packs them, then either opens a bundle through Pack or reads raw output with
 * workspace.Files. Several tests pack again after changing one file, to show that sources
 * depending on it are checked or built again.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Engine.Platform;
using Vorn.Protocol;
using Vorn.UI;

namespace Vorn.Packing.Tests;

public sealed class SourceKindTests : IDisposable
{
    readonly PackWorkspace workspace = new();
    /// <summary>
    /// Stays open after Pack returns, because the test still loads assets from the returned bundle.
    /// </summary>
    BundleLoader? loader;

    public void Dispose()
    {
        // The loader reads from the workspace's output, so it is closed before the workspace goes.
        // It is null in tests that never call Pack.
        loader?.Dispose();
        workspace.Dispose();
    }

    /// <summary>
    /// Fails the test on any problem, then opens the bundle by its output path. The field holds a
    /// single loader, so a test calls this at most once.
    /// </summary>
    Bundle Pack(string bundle)
    {
        Assert.Equal([], workspace.Pack().Problems);
        loader = new BundleLoader(workspace.Output);
        return loader.Open(bundle);
    }

    [Fact]
    public void Shader_is_packed_with_its_includes_and_again_when_they_change()
    {
        workspace.Write("lit.shader", "like Diffuse\ninclude shared/fog // comment\n");
        Assert.Equal(2, Assert.Single(workspace.Pack().Problems).Line);
        workspace.Write("shared/fog.glsl", "#pragma global _Fog float\nfloat fog() { return _Fog; }");
        Assert.Equal([], workspace.Pack().Problems);
        // Only the include changes while lit.shader stays as it was, so the new text can reach the
        // bundle only if the packer tracks includes.
        workspace.Write("shared/fog.glsl", "float fog() { return 0.25; }");
        Assert.True(Pack("lit.bndl").Load("lit") is Shader { Supported: true });
        Assert.Contains("return 0.25;", System.Text.Encoding.UTF8.GetString(workspace.Files()["lit.bndl"]));
    }

    [Fact]
    public void Atlas_sprites_do_not_bleed_into_each_other()
    {
        // Gives 40 distinct colors, from #0640f9 for the first to #f0400f for the last, so a pixel
        // taken from a neighbor is recognized.
        var colors = Enumerable.Range(1, 40).Select(i => $"#{i * 6:x2}40{255 - (i * 6):x2}").ToArray();
        for (var i = 0; i < colors.Length; i++)
        {
            // Sizes vary from 5 to 64 by 5 to 44 pixels to make the packing uneven; s1, for
            // example, is 12 by 18.
            workspace.Write($"icons.atlas/s{i}.svg", PackWorkspace.Svg(5 + (i * 7 % 60), 5 + (i * 13 % 40), colors[i]));
        }
        workspace.Write("icons.atlas/sprites.json", """
            { "s3": { "borders": [1, 2, 3, 4], "pivot": [0, 1] }, "s4": { "borders": 2 } }
            """);
        var atlas = Pack("icons.bndl");
        var texture = (Texture2D)atlas.LoadAll()[0];
        var sprites = atlas.LoadSprites().ToDictionary(sprite => sprite.Name);
        for (var i = 0; i < colors.Length; i++)
        {
            var area = sprites[$"s{i}"].Area;
            Assert.Equal((5 + (i * 7 % 60), 5 + (i * 13 % 40)), (area.Width, area.Height));
            // Includes the one-pixel padding that filtering samples when a sprite is scaled.
            for (var y = (int)area.Y - 1; y <= area.Top; y++)
            {
                for (var x = (int)area.X - 1; x <= area.Right; x++) Assert.Equal(colors[i], ColorAt(texture, x, y));
            }
        }
        // A list sets the four borders separately, a single number sets all four, and a missing
        // pivot means the center.
        Assert.Equal((new Borders(1, 2, 3, 4), new Vector2(0, 1)), (sprites["s3"].Borders, sprites["s3"].Pivot));
        Assert.Equal((new Borders(2, 2, 2, 2), new Vector2(0.5f)), (sprites["s4"].Borders, sprites["s4"].Pivot));
    }

    [Fact]
    public void Svg_sheet_yields_a_sprite_for_each_element_with_an_id()
    {
        workspace.Write("marks.atlas/marks.sheet.svg", """
            <svg xmlns="http://www.w3.org/2000/svg" width="4" height="4">
              <defs><rect id="spot" width="4" height="4" fill="currentColor"/></defs>
              <use id="red" href="#spot" color="#ff0000"/>
              <g id="blue"><rect width="4" height="4" fill="#0000ff"/></g>
            </svg>
            """);
        var atlas = Pack("marks.bndl");
        var texture = (Texture2D)atlas.LoadAll()[0];
        var found = atlas.LoadSprites().Select(sprite => (sprite.Name, ColorAt(texture, (int)sprite.Area.X, (int)sprite.Area.Y)));
        // The rect inside defs has an id too but yields no sprite, since it is only a definition.
        // The sprites come in document order, and red shows that currentColor is taken from the
        // use element.
        Assert.Equal([("red", "#ff0000"), ("blue", "#0000ff")], found);
    }

    /// <summary>
    /// Pixels are stored row by row with four bytes each, and the alpha byte is left out. In a
    /// texture 4 pixels wide, x 1 and y 2 start at byte (2 * 4 + 1) * 4 = 36.
    /// </summary>
    static string ColorAt(Texture2D texture, int x, int y) =>
        $"#{Convert.ToHexStringLower(texture.Pixels.AsSpan(((y * texture.Width) + x) * 4, 3))}";

    [Fact]
    public void Svg_is_rendered_upright_and_without_dark_fringes()
    {
        workspace.Write("flag.repeat.svg", """
            <svg xmlns="http://www.w3.org/2000/svg" width="4" height="4">
              <rect width="4" height="1" fill="#ff0000"/><rect y="3" width="4" height="1" fill="#0000ff" fill-opacity="0.5"/>
            </svg>
            """);
        var flag = (Texture2D)Pack("flag.bndl").LoadAll()[0];
        Assert.Equal(TextureWrap.Repeat, flag.Wrap);
        // Row 0 of the texture is the bottom of the picture, so blue comes first. The two empty
        // rows take the color of the painted row next to them, because filtering would otherwise
        // mix black into the edges.
        Assert.Equal(["#0000ff", "#0000ff", "#ff0000", "#ff0000"], Enumerable.Range(0, 4).Select(y => ColorAt(flag, 1, y)));
        // A row has 4 pixels of 4 bytes, hence 16, and 3 is the alpha of its first pixel. Half
        // opacity becomes 128, and the empty rows stay fully transparent despite their color.
        Assert.Equal([128, 0, 0, 255], Enumerable.Range(0, 4).Select(y => (int)flag.Pixels[(y * 16) + 3]));
    }

    [Fact]
    public void Png_is_packed_without_dark_fringes()
    {
        byte[] pixels = [255, 0, 0, 255, 0, 0, 0, 0];
        workspace.Write("dot.png", new SkiaImageCodec().EncodePng(new ImageData(2, 1, pixels)));
        var texture = (Texture2D)Pack("dot.bndl").LoadAll()[0];
        // The transparent pixel takes the red of its neighbor but keeps an alpha of 0.
        Assert.Equal([255, 0, 0, 255, 255, 0, 0, 0], texture.Pixels);
    }

    [Fact]
    public void Bundle_folder_keeps_asset_names_and_plain_files_are_copied()
    {
        workspace.Write("pkg/pre.bundle/assets/res/map/bg.svg", PackWorkspace.Svg(4, 4));
        workspace.Write("pkg/pre.bundle/assets/res/tip.txt", "茶");
        workspace.Write("moon.file.svg", PackWorkspace.Svg(4, 4));
        workspace.Write("film.file.mp4", [1, 2, 3]);
        // Names are paths relative to the .bundle folder and keep the source extension, even for
        // the SVG.
        Assert.Equal(["assets/res/map/bg.svg", "assets/res/tip.txt"], Pack("pkg/pre.bndl").Names);
        Assert.Equal([1, 2, 3], workspace.Files()["film.mp4"]);
        // The .file part is dropped from the output name. A PNG starts with one non-ASCII byte, so
        // the letters are read from index 1; the SVG has thus been rendered, while the film is
        // copied byte for byte.
        Assert.Equal("PNG", System.Text.Encoding.ASCII.GetString(workspace.Files()["moon.png"], 1, 3));
    }

    [Fact]
    public void Packed_table_contains_its_rows()
    {
        // The first row names the columns. Comments and trailing commas are accepted, and a row
        // may be shorter than the header.
        workspace.Write("exlfile/errecont.table.json", """
            [
              ["id", "text"],
              [7, 70],  // 没有
              [8],
              [9, null],
            ]
            """);
        Assert.Empty(workspace.Pack().Problems);
        var table = MessageCodec.Decode<ErrECont_Assemble>(workspace.Files()["exlfile/errecont.bytes"]);
        // A missing cell and a null both leave the member unspecified, so text reads as 0 without
        // being present.
        Assert.Equal(
            [(7u, 70u, true), (8u, 0u, false), (9u, 0u, false)],
            table.errEContList.Select(row => (row.id, row.text, row.textSpecified)));
    }

    [Fact]
    public void Table_errors_are_reported_with_their_location()
    {
        workspace.Write("exlfile/errorcont.table.json", "[]");
        // The unknown column is the only problem expected here: the bad id below it is not
        // reported as well.
        workspace.Write("exlfile/funcecontcs.table.json", "[\n  [\"id\", \"titel\"],\n  [\"x\"]\n]");
        workspace.Write("exlfile/modelinfoecont.table.json", "[\n  [\"id\"],\n  [7, 1],\n  [\"x\"]\n]");
        // Row 7 exists in modelinfoecont although that row has a cell too many, so references to
        // it hold. In the quoted lists each number is checked, a 0 is accepted without a matching
        // row, and a missing number is reported at the start of the string.
        workspace.Write("exlfile/monsterecontcs.table.json", """
            [
              ["id", "model -> modelinfoecont", "constName -> modelinfoecont"],
              [1, 7, "[7,0]"],
              [2, 8, "[7, 77]"],
            ]
            """);
        // A reference to an unknown table is reported at the header, even though there are no
        // rows.
        workspace.Write("exlfile/snareecont.table.json", "[\n  [\"id\", \"fx -> fxecont\"]\n]");
        string[] expected =
        [
            "exlfile/errorcont.table.json: There is no table 'errorcont'.",
            "exlfile/funcecontcs.table.json:2:10: A FuncEContCS has no 'titel'.",
            "exlfile/modelinfoecont.table.json:3:7: There is no column for it.",
            "exlfile/modelinfoecont.table.json:4:4: ",
            "exlfile/monsterecontcs.table.json:4:7: 'modelinfoecont' has no 8.",
            "exlfile/monsterecontcs.table.json:4:10: 'modelinfoecont' has no 77.",
            "exlfile/snareecont.table.json:2:10: There is no table 'fxecont'.",
        ];
        var problems = workspace.Pack().Problems;
        // Zip stops at the shorter list, so the counts must be compared first or missing problems
        // would go unnoticed. The pairs also fix the order, by path and then by position.
        Assert.Equal(expected.Length, problems.Count);
        Assert.All(expected.Zip(problems), static pair => Assert.StartsWith(pair.First, $"{pair.Second}"));
    }

    [Fact]
    public void Removing_a_referenced_row_is_an_error()
    {
        workspace.Write("exlfile/modelinfoecont.table.json", "[[\"id\"], [7]]");
        workspace.Write("exlfile/monsterecontcs.table.json", "[[\"id\", \"model -> modelinfoecont\"], [1, 7]]");
        Assert.Empty(workspace.Pack().Problems);
        // The table that refers to row 7 is not written again, yet the problem must name it and
        // not the table that lost the row.
        workspace.Write("exlfile/modelinfoecont.table.json", "[[\"id\"], [8]]");
        Assert.Equal("exlfile/monsterecontcs.table.json", Assert.Single(workspace.Pack().Problems).Path);
    }
}
