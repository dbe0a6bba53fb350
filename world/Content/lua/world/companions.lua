-- The player's companions: selects the baby that the framework shows, and triggers the follower's speech bubbles.

local talks = require("config/tables")[38]
local bus = require("core/bus")
local server = require("core/server")

local companions = {}

local follower_talks = 225

-- In seconds: from a follower's appearance to its greeting, and between its later lines.
local greeting_delay, talk_interval = 1, 50

local greeting = 1
local follower_id, next_line, next_time

-- A follower greets when it is called. After a map change, which also creates a new actor, it only goes on with its lines.
local function talk(now)
  local player = ActorManager.Instance.Player
  if not player then return end
  local follower, id = player.follower, player.ActData.FollowerID
  if id ~= follower_id then follower_id, next_line, next_time = id, greeting, 0 end
  if not (follower and follower.IsEntityCreated) then
    next_time = math.max(next_time, now + greeting_delay)
  elseif now >= next_time then
    bus.post_message(follower_talks, next_line)
    next_line, next_time = next_line % #talks + 1, now + talk_interval
  end
end

function companions.attach(home) home:each_frame(talk) end

function companions.register_handlers()
  follower_id = nil
  server.on("DemonSoulKidsInfoRsp", function(response) StaticModuleFunc.GetUserData().BabyId = response.showId end)
end

return companions
