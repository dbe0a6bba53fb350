-- The config tables that the framework reads from the scripts, by table number and row id. The framework caches each field
-- under its type, so the type matters: an integer is unsigned, and a number with a decimal point is a float.

local text_id = require("language").id_of

local tables = {}

-- Messages for the server's error codes.
tables[3] = {
  [1] = { text = text_id("error.general") },
  [10] = { text = text_id("error.long_name") },
  [11] = { text = text_id("error.name_taken") },
  [12] = { text = text_id("error.too_many_roles") },
  [13] = { text = text_id("error.illegal_name") },
  [15] = { text = text_id("error.no_role") },
}

-- Images; an item's image has the item's id.
tables[4] = {}
for id, item in pairs(require("items")) do
  if item.sprite then tables[4][id] = { img_cn_a = item.sprite } end
end

-- Sounds. The map table's column "bgm" refers to these rows.
tables[6] = {
  { audio_cn_a = "audio_bgm_login" },
  { audio_cn_a = "audio_bgm_valley" },
  { audio_cn_a = "audio_bgm_cave" },
}

-- NPCs. `belongings` is a row of belongingsecont, and `followId` a row of table 10. With `movability` 0 the NPC turns to
-- face a player who travels to it.
tables[9] = {
  { entityId = 4, txt = text_id("npc.elder"), movability = 0, belongings = 2 },
  { entityId = 3, txt = text_id("npc.villager"), movability = 1, belongings = 1, followId = 1 },
  { entityId = 3, txt = text_id("npc.pedlar"), movability = 0, belongings = 3 },
}

-- How NPCs follow the player, in metres and degrees.
tables[10] = {
  { followrange = 15.0, idlerange = 3.0, followangle = "180" },
}

-- Stories; `storyName` names a story in the folder "story".
tables[27] = {
  [10] = { storyName = "title", hideRole = 0 },
  [11] = { storyName = "create_swordsman", hideRole = 0 },
  [12] = { storyName = "create_caster", hideRole = 0 },
}

-- Maximum volumes of sounds, such as { audio_cn_a = "audio_sys_tap", volume = 0.5 }; other sounds have 1. Don't list music:
-- the volume setting ignores its maximum.
tables[34] = {}

-- Dragons, which skills summon; `datumMarkOffset` is in metres from the caster.
tables[46] = {
  { entity = 205, datumMarkOffset = "0,0,0" },
}

return tables
