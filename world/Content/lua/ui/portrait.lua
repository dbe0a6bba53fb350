-- The live bust of a speaker, for dialogues.

local npcs = require("config/tables")[9]
local read_table = require("core/read_table")
local preview = require("ui/preview")

local portrait = {}

-- The speaker stands at the left and looks towards the text.
local angle = -18

-- The rows of belongingsecont, by id.
local outfits = {}

local function npc_figure(npc)
  local outfit = outfits[npc.belongings] or {}
  return { entity = npc.entityId, head = outfit.headId, cloth = outfit.bodyId, weapon = outfit.mainhandId }
end

local function player_figure()
  local player = ActorManager.Instance.Player
  return player and { entity = player.EntityID, head = player.ActData.headID, cloth = player.ActData.bodyID }
end

-- Shows an NPC of table 9, or the player for 0, in a raw image element. Call it again when the speaker changes.
function portrait.show(screen, id, npc_id)
  local figure = npc_id == 0 and player_figure() or npcs[npc_id] and npc_figure(npcs[npc_id]) or { entity = 0 }
  figure.close_up, figure.angle = true, angle
  preview.show(screen, id, figure)
end

function portrait.register_handlers()
  read_table("BelongingsECont", function(rows)
    for _, row in ipairs(rows) do outfits[row.lookingId] = row end
  end)
end

return portrait
