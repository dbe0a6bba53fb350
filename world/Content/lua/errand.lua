-- Automatic travel that ends in an action. It uses portals where there are any.
-- The framework's own travel callback is of no use here: it switches automatic battle on when the player stops.

local server = require("server")
local portals = require("task_data").portals

local errand = {}

-- In metres: how far before a place the player stops. A travel that ends beyond the second distance was cancelled.
local stop_distance, arrival_distance = 1.5, 4

-- Seconds to wait for a portal to answer.
local portal_timeout = 3

-- The destination, the action, the map on which the running leg began, and when that leg ended at a portal.
local running

local is_map_running

function errand.distance_to(place)
  local player = ActorManager.Instance.Player
  if not player or StaticModuleFunc.CurrentDupID() ~= place.map then return math.huge end
  local position = player.Pos
  return math.sqrt((position.x - place.x) ^ 2 + (position.z - place.z) ^ 2)
end

local function find_portal(from, destination)
  for _, portal in ipairs(portals) do
    if portal.map == from and portal.destination == destination then return portal end
  end
end

local function point_before(place)
  local from, fraction = ActorManager.Instance.Player.Pos, stop_distance / errand.distance_to(place)
  return { x = place.x + (from.x - place.x) * fraction, y = place.y, z = place.z + (from.z - place.z) * fraction }
end

local function start_leg()
  local place, map = running.place, StaticModuleFunc.CurrentDupID()
  local portal = find_portal(map, place.map)
  running.leg_map, running.wait_end = map, nil
  if portal then StaticModuleFunc.NavPos(StaticModuleFunc.GetMissionPos(portal.node), nil)
  elseif map ~= place.map then StaticModuleFunc.EnterDung(place.map)
  elseif not place.x or errand.distance_to(place) <= stop_distance + 1 then StaticModuleFunc.CancelJumpTask()
  elseif StaticModuleFunc.GetNPCTypeID(place.node or 0) ~= 0 then
    -- A travel to an NPC's node also turns the NPC to the player.
    StaticModuleFunc.AddNavigationTask({ map, place.node, 0 }, nil, 0, false)
  else StaticModuleFunc.NavPos(point_before(place), nil) end
end

-- `place` has a map, and optionally x, y, z and a node. `action` is optional.
function errand.start(place, action)
  running = { place = place, action = action }
  start_leg()
end

function errand.is_running() return running ~= nil end

-- Call in every frame.
function errand.update(now)
  if not (running and is_map_running) then return end
  local place, action, map = running.place, running.action, StaticModuleFunc.CurrentDupID()
  if map ~= running.leg_map then
    StaticModuleFunc.CancelJumpTask()
    return start_leg()
  end
  if StaticModuleFunc.IsNav() then return end
  if map ~= place.map then
    running.wait_end = running.wait_end or now + portal_timeout
    if now > running.wait_end then running = nil end
    return
  end
  running = nil
  if action and (not place.x or errand.distance_to(place) <= arrival_distance) then action() end
end

function errand.register_handlers()
  running, is_map_running = nil, false
  server.on("TransferSceneRsp", function(response) is_map_running = response.errCode ~= 0 end)
  server.on("WaitForStartRsp", function() is_map_running = true end)
end

return errand
