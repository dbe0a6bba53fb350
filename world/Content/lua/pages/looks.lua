-- What the role owns and wears of the items in looks/items.looks. The server decides; using an item asks it to put the item on
-- or to take it off.

local items = require("config/items")
local server = require("core/server")

local looks = {}

-- The rows of items.lua that can be worn, in the order of the source. Each has `id` and `slot`.
looks.all = {}
for i, look in ipairs(require("look_data").items) do looks.all[i] = items[look.id] end

local career, worn, listeners = 1, {}, {}

-- The costume that was last put on the own actor.
local costume = 0

-- Returns what the item sets for the own career, such as { cloth = 4010, shimmer = 1 }.
function looks.values(id)
  local values = {}
  for property, by_career in pairs(items[id].values) do values[property] = by_career[career] or by_career[1] end
  return values
end

function looks.is_worn(id) return worn[id] == true end

function looks.is_owned(id) return require("pages/bag").find(id) ~= nil end

function looks.toggle(id)
  local item = require("pages/bag").find(id)
  if item then server.send("UseItemReq", { itemUid = item.uid, itemNum = 1 }) end
end

-- Calls `callback` after each change of what is worn. Adding the same function again changes nothing.
function looks.on_change(callback) listeners[callback] = true end

local function worn_costume()
  -- A costume has no skills for a robot to cast.
  if require("world/duel").is_running() then return 0 end
  for id in pairs(worn) do
    if items[id].values.costume then return looks.values(id).costume end
  end
  return 0
end

-- A costume is no property of the server. A dungeon may put one on too, so this only acts on a change of the worn one.
local function update_costume()
  local player, wanted = ActorManager.Instance.Player, worn_costume()
  if not player or wanted == costume then return end
  costume = wanted
  StaticModuleFunc.TransCrossDress(player.GUID, costume)
end

function looks.register_handlers()
  server.on("RoleInitRsp", function(role) career, worn, costume = role.roleType, {}, 0 end)
  server.on("FashionPackRsp", function(response)
    worn = {}
    for _, entry in ipairs(response.fashionPack) do
      if items[entry.fashionId] then worn[entry.fashionId] = true end
    end
    update_costume()
    for callback in pairs(listeners) do callback() end
  end)
  -- The framework takes a costume off whenever it loads a map.
  server.on("WaitForStartRsp", function()
    costume = 0
    update_costume()
  end)
end

return looks
