-- Gathering herbs: a tap on the herb, or on the button that appears beside one, walks there and fills a ring.

local points = require("config/tables")[26]
local bus = require("core/bus")
local server = require("core/server")
local play_sound = require("ui/play_sound")
local screen = require("ui/screen")

local gathering = {}

local collection_type, collection_tapped = 14, 72

-- In metres: where the button appears, and how near the player must stand.
local button_range, reach = 5, 1.5
-- In seconds. The server refuses a gathering of less than 1.
local gather_time, search_interval = 1.8, 0.25

-- The herb that the player is walking to, and when the running gathering began.
local goal, start_time

local function distance_to(uid)
  local player = ActorManager.Instance.Player
  if not player or player.IsDead or not ActorManager.Instance:GetActorByUID(uid) then return math.huge end
  return StaticModuleFunc.GetDistanceByGuid(player.GUID, uid)
end

local function can_gather(actor)
  local point = actor and points[actor.ActData.collectID]
  return point ~= nil and point.gathered == 1
end

local function find_nearest()
  local nearest, nearest_distance = nil, button_range
  for _, actor in ipairs(ActorManager.Instance:GetActorsByType(collection_type)) do
    local distance = can_gather(actor) and distance_to(actor.GUID) or math.huge
    if distance < nearest_distance then nearest, nearest_distance = actor.GUID, distance end
  end
  return nearest
end

local function approach(uid)
  if start_time or not can_gather(ActorManager.Instance:GetActorByUID(uid)) then return end
  goal = uid
  if distance_to(uid) > reach then StaticModuleFunc.NavPos(StaticModuleFunc.GetActorPos(uid), nil) end
end

-- The player stops beside the herb, before the travel would end on top of it.
local function check_arrival()
  if distance_to(goal) <= reach then
    StaticModuleFunc.CancelJumpTask()
    server.send("StartCollectReq", { uid = goal })
    goal = nil
  elseif not StaticModuleFunc.IsNav() then
    goal = nil
  end
end

local function gather(uid)
  start_time = FrameCallbacks.Time
  StaticModuleFunc.StartCollectAction(gather_time, function(is_complete)
    start_time = nil
    server.send(is_complete and "FinishCollectReq" or "AbortCollectReq", { uid = uid })
  end)
end

function gathering.attach(home)
  home:attach("gather_button", function(self)
    local ring, nearest, next_search = self:element("Image", "progress"), nil, 0
    local show = screen.on_change(function(visible) self:set_visible("gather", visible) end)
    self:on_tap("gather", function() approach(nearest or 0) end)
    self:each_frame(function(now)
      if now >= next_search then nearest, next_search = find_nearest(), now + search_interval end
      if goal then check_arrival() end
      -- A map change drops the action without calling back.
      if start_time and now > start_time + 2 * gather_time then start_time = nil end
      show(nearest ~= nil)
      if nearest then ring:SetFillAmount(start_time and (now - start_time) / gather_time or 0) end
    end)
  end)
end

function gathering.register_handlers()
  goal, start_time = nil, nil
  bus.on_message(collection_tapped, approach)
  server.on("StartCollectRsp", function(response)
    if response.errCode == 0 then gather(response.uid) end
  end)
  server.on("FinishCollectRsp", function(response)
    if response.errCode == 0 then play_sound("audio_reward") end
  end)
end

return gathering
