-- The rows that the overheads read: text styles, titles, honours, totems, talks and fruit. config/tables.lua merges them
-- into its own tables.

local text_id = require("core/language").id_of

local images = {
  [5201] = "tex_hud/banner_cinnabar", [5202] = "tex_hud/banner_jade", [5203] = "tex_hud/banner_porcelain",
  [5204] = "tex_hud/ingot", [5205] = "tex_hud/flame",
  [1500010] = "tex_hud/task_offered", [1500011] = "tex_hud/task_finished", [1500012] = "tex_hud/task_running",
}
local cinnabar, jade, porcelain, ingot = 5201, 5202, 5203, 5204

-- `outlineColor` is a row of outlineecont.
local function style(top, bottom)
  return { leftup = top, rightup = top, leftdown = bottom, rightdown = bottom, outlineColor = 3 }
end
local styles = { style("fdf9ef", "f3d58d"), style("fdf9ef", "fdf9ef"), style("f3d58d", "e08a69") }
local gilt, plain, ember = 1, 2, 3

local middle = 4

local function honor(icon, text, text_style, size)
  return { icon = icon, textContent = text_id(text), textConfig = text_style, textSize = size or 19, mainAlignment = middle }
end

local tables = { [2] = styles, [4] = {} }
for id, sprite in pairs(images) do tables[4][id] = { img_cn_a = sprite } end

-- Titles, shown before the name. A title without `sprite` is not shown.
tables[21] = {
  { sprite = "wanderer", title = text_id("title.wanderer"), textConfig = ember, textSize = 18 },
}

-- Honours. The framework uses the rows from 10001; 10002 to 10010 are the VIP levels. `fixUi` is a row of uifxecont: such an
-- honour shows a text from the server inside the effect.
tables[23] = {
  [1001] = honor(cinnabar, "honor.champion", gilt),
  [10001] = honor(porcelain, "honor.assist", plain),
  [10002] = honor(ingot, "honor.vip", plain, 17),
  [10011] = honor(jade, "honor.drop_owner", gilt),
  [10012] = honor(ingot, "honor.free_vip", plain, 17),
  [10013] = honor(jade, "honor.totem", plain),
}

-- Totems. Each also is a gathering point.
tables[36] = {
  { OccupantNum = 5, unoccupiedText = text_id("totem.free"), occupiedText = text_id("totem.occupied") },
}

-- What the follower says, for `time` seconds.
tables[38] = {
  { text = text_id("talk.greeting"), time = 4 },
  { text = text_id("talk.hungry"), time = 5 },
  { text = text_id("talk.proud"), time = 4 },
  { text = text_id("talk.tired"), time = 5 },
}

-- Fruit: one row of table 45, or four. `fruitImg` is an image.
tables[44] = { { fruit = "[1]" }, { fruit = "[1,2,1,2]" } }
tables[45] = { { fruitImg = 2003 }, { fruitImg = 3003 } }

return tables
