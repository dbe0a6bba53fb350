-- The config tables that the framework reads from the scripts, by table number and row id. The framework caches each field
-- under its type, so the type matters: an integer is unsigned, and a number with a decimal point is a float.

local text_id = require("core/language").id_of

local tables = {}

-- A second row with the same id would replace the first, and whatever uses it.
local function add_row(number, id, row)
  if tables[number][id] then error(("table %d already has a row %d"):format(number, id), 2) end
  tables[number][id] = row
end

local function gradient(top, bottom) return { leftup = top, rightup = top, leftdown = bottom, rightdown = bottom } end

-- Text styles. 101 to 108 colour the damage numbers.
tables[2] = {
  [101] = gradient("9cc0d2", "537e9e"), -- dodged or immune
  [102] = gradient("f0d2ee", "b07db4"), -- forced through
  [103] = gradient("ffb830", "dc4422"), -- critical
  [104] = gradient("ffffff", "f7e3ae"), -- dealt
  [105] = gradient("fbe3cb", "dc7a45"), -- combo
  [106] = gradient("fdf9ef", "a8cbb7"), -- absorbed
  [107] = gradient("d2442a", "8f2418"), -- received
  [108] = gradient("5fbf86", "2f8a5f"), -- healed
}

-- Messages for the server's error codes.
tables[3] = {
  [1] = { text = text_id("error.general") },
  [10] = { text = text_id("error.long_name") },
  [11] = { text = text_id("error.name_taken") },
  [12] = { text = text_id("error.too_many_roles") },
  [13] = { text = text_id("error.illegal_name") },
  [15] = { text = text_id("error.no_role") },
  [100] = { text = text_id("error.bag_full") },
  [401] = { text = text_id("error.task_gone") },
  [404] = { text = text_id("error.task_gone") },
}

-- Images; an item's image has the item's id.
tables[4] = {
  [5001] = { img_cn_a = "tex_portrait/swordsman" },
  [5002] = { img_cn_a = "tex_portrait/caster" },
  [5101] = { img_cn_a = "tex_portrait/lion" },
  [81049] = { img_cn_a = "tex_bars/badge" },
  [81050] = { img_cn_a = "tex_bars/badge_peak" },
  [81051] = { img_cn_a = "tex_bars/fill" },
}
for id, item in pairs(require("config/items")) do
  if item.sprite then add_row(4, id, { img_cn_a = item.sprite }) end
end

-- Sounds. The map table's column "bgm" refers to these rows.
tables[6] = {
  { audio_cn_a = "audio_bgm_login" },
  { audio_cn_a = "audio_bgm_valley" },
  { audio_cn_a = "audio_bgm_cave" },
}

-- NPCs. `belongings` is a row of belongingsecont, and `followId` a row of table 10. With `movability` 0 the NPC turns to
-- face a player who travels to it. An NPC with a `task` exists only during that task. npcs.lua shows the greetings.
-- `click` and `close` are the entity's stories for a tap and for a player who comes near. An NPC who follows has no `close`,
-- which she would play each time that she catches up.
local talk, salute = 1, 2
tables[9] = {
  { entityId = 4, txt = text_id("npc.elder"), movability = 0, belongings = 2, click = talk, close = salute,
    greeting = "greeting.elder", farewell = "farewell.elder" },
  { entityId = 3, txt = text_id("npc.villager"), movability = 1, belongings = 1, followId = 1, task = 3, click = talk,
    greeting = "greeting.villager" },
  { entityId = 3, txt = text_id("npc.pedlar"), movability = 0, belongings = 3, lineExist = "[1]", click = talk, close = salute,
    greeting = "greeting.pedlar", farewell = "farewell.pedlar" },
  { entityId = 3, txt = text_id("npc.host"), movability = 0, belongings = 4, click = talk, close = salute,
    greeting = "greeting.host" },
}

-- How NPCs follow the player, in metres and degrees.
tables[10] = {
  { followrange = 15.0, idlerange = 1.0, followangle = "180" },
}

-- Mounts and wings. A mount's `group` is the id of the rider's idle and move groups on it; 0 takes those for riding.
tables[14] = { { entityID = 203, group = 0 } }
tables[20] = { { entityID = 208 }, { entityID = 211 } }

-- Followers and babies, under the id of their entity. Without row 1 the framework takes table 19 for empty. Table 39 has the
-- babies' follow distances; each kind of companion keeps another distance, so that they walk in file.
local fox = { entityID = 212, speed = 500 }
tables[19] = { [1] = fox, [212] = fox }
tables[39] = { { idlerange = 1.2, followrange = 12.0, atktime = 1.5, followangle = 45.0 } }
tables[40] = { [5] = { model = 5, speed = 500 } }

-- Gathering points. The player can gather those with `gathered`. The server knows the totem, which table 36 describes, as the
-- second: add others below it.
tables[26] = {
  { entityId = 201, name = text_id("collect.herb"), gathered = 1 },
  { entityId = 209, name = text_id("totem.name"), collectType = 1 },
}

-- Stories; `storyName` names a story in the folder "story".
tables[27] = {
  [10] = { storyName = "title", hideRole = 0 },
  [11] = { storyName = "create_swordsman", hideRole = 0 },
  [12] = { storyName = "create_caster", hideRole = 0 },
  [20] = { storyName = "cave", hideRole = 0, playByTime = 1, storyUi = 1, caption = "cave.story" },
}

-- Maximum volumes of sounds, such as { audio_cn_a = "audio_sys_tap", volume = 0.5 }; other sounds have 1. Don't list music:
-- the volume setting ignores its maximum.
tables[34] = {}

-- Medals, and the halos of followers and of babies. `fx` and `sceneFx` are rows of scenefxecont.
tables[41] = { { fx = 203 } }
tables[42] = { { sceneFx = 205 } }
tables[43] = { { sceneFx = 205 } }

-- Dragons, which skills summon; `datumMarkOffset` is in metres from the caster.
tables[46] = {
  { entity = 205, datumMarkOffset = "0,0,0" },
}

-- Default portraits: rows 1 to 4 are the careers of men, rows 5 to 8 those of women.
tables[47] = { { picture = 5001 }, { picture = 5002 }, [5] = { picture = 5001 }, [6] = { picture = 5002 } }

for number, rows in pairs(require("config/overhead_tables")) do
  tables[number] = tables[number] or {}
  for id, row in pairs(rows) do add_row(number, id, row) end
end

return tables
