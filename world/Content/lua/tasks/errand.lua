-- Automatic travel that ends in an action. It uses portals where there are any.
-- The framework's own travel callback is of no use here: it switches automatic battle on when the player stops.

local server = require("core/server")
local portals = require("task_data").portals

local errand = {}

-- In metres: how far from a place the player stops. A rider leaves room for the mount's head.
local walker_distance, rider_distance = 2, 2.7

-- In metres. A travel that ends further from its place was cancelled.
local arrival_distance = 4

-- Seconds after the travel and the last step until the player counts as standing.
local standing_time = 0.1

-- Seconds to wait for the map change after reaching a portal.
local portal_timeout = 3

-- The errand's `place` and `action`, and the current leg's map, portal and timeout. Nil while there is no errand.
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
    if portal.map == from and portal.to == destination then return portal end
  end
end

local function stopping_distance()
  local player = ActorManager.Instance.Player
  return player and player.IsOnRider and rider_distance or walker_distance
end

-- In metres: how far to the left or right of an NPC the player stands, so that neither their figures nor their names overlap.
-- The camera looks north.
local side_distance = 1.5

local function is_beside(place)
  local is_near = errand.distance_to(place) <= stopping_distance() + 0.3
  return is_near and math.abs(ActorManager.Instance.Player.Pos.x - place.x) >= side_distance
end

-- A rider stops further below the place, or the icons at the edge of the screen would hide an NPC there.
local function point_beside(place)
  local player = ActorManager.Instance.Player
  local side = player.Pos.x < place.x and -1 or 1
  local below = player.IsOnRider and 1.7 or 0.3
  return { x = place.x + side * math.sqrt(stopping_distance() ^ 2 - below ^ 2), y = place.y, z = place.z - below }
end

local function start_leg()
  local place, map = running.place, StaticModuleFunc.CurrentDupID()
  local portal = find_portal(map, place.map)
  running = { place = place, action = running.action, leg_map = map, portal = portal }
  if portal then
    StaticModuleFunc.NavPos(portal, nil)
  elseif map ~= place.map then
    StaticModuleFunc.EnterDung(place.map)
  elseif place.x and not is_beside(place) then
    StaticModuleFunc.NavPos(point_beside(place), nil)
  else
    StaticModuleFunc.CancelJumpTask()
  end
end

-- `place` has a map, and optionally x, y, z and a node. `action` is optional.
function errand.start(place, action)
  -- The tracker takes taps while a map is still loading.
  if not ActorManager.Instance.Player then return end
  running = { place = place, action = action }
  start_leg()
end

function errand.is_running() return running ~= nil end

local function wait_for_map(now)
  local portal = running.portal
  if portal and errand.distance_to(portal) > arrival_distance then
    running = nil
  elseif not running.wait_end then
    running.wait_end = now + portal_timeout
  elseif now > running.wait_end then
    -- A portal ignores a player who already stood in it, as after a lost request.
    running.portal, running.wait_end = nil, nil
    if portal then StaticModuleFunc.EnterDung(running.place.map) else running = nil end
  end
end

-- Call in every frame.
function errand.update(now)
  if not (running and is_map_running) then return end
  local place, action, map = running.place, running.action, StaticModuleFunc.CurrentDupID()
  if map ~= running.leg_map then
    StaticModuleFunc.CancelJumpTask()
    return start_leg()
  end
  if StaticModuleFunc.IsNav() then return end
  if map ~= place.map then return wait_for_map(now) end
  -- A travel ends up to a metre before its goal, or at once if the goal is behind the player, who still walks there.
  local player = ActorManager.Instance.Player
  running.travel_end = running.travel_end or now
  if not player or now - math.max(running.travel_end, player.LastMoveTime) < standing_time then return end
  running = nil
  if action and not (place.x and errand.distance_to(place) > arrival_distance) then action() end
end

function errand.register_handlers()
  running, is_map_running = nil, false
  server.on("TransferSceneRsp", function(response) is_map_running = is_map_running and response.errCode ~= 0 end)
  server.on("WaitForStartRsp", function() is_map_running = true end)
end

return errand
