-- The player sits down when the framework reports a long idle. Standing up again is left to the scripts.

local bus = require("core/bus")
local dialogue = require("tasks/dialogue")

local sitting = {}

local finger_pressed = 30

-- The tutorial's first step. New players see their hero on their feet until they have walked.
local walk_hint = 101

-- Seconds after a wound during which the player stays on their feet.
local alert_time = 6

-- While the player sits: where, and the time of the last cast before.
local seat
local last_wound = -math.huge

-- The framework sets both times to the same value when the player sits down, and at each notice of a long idle.
function sitting.is_idle(player) return player.LastMoveTime == player.LastCastSkillTime end

local function sit_down()
  local player = ActorManager.Instance.Player
  if not player or player.IsOnRider or dialogue.is_open() or FrameCallbacks.Time < last_wound + alert_time then return end
  if GuideLogicManager.Instance.ShowingGuideId == walk_hint then return end
  seat = { position = player.Pos, last_position = player.Pos, cast_time = player.LastCastSkillTime }
  StaticModuleFunc.SetPlayerThinkingState(true, player.GUID)
end

local function stand_up()
  local player = ActorManager.Instance.Player
  if seat and player then StaticModuleFunc.SetPlayerThinkingState(false, player.GUID) end
  seat = nil
end

local function is_same_spot(a, b) return math.abs(a.x - b.x) + math.abs(a.z - b.z) < 0.001 end

-- Standing up stops the player. A touch therefore stands up before its tap starts a walk, and held keys walk on by
-- themselves; any other walk has to end first.
local function is_disturbed(player)
  local position, stick = player.Pos, PlayerIToAController.Instance.JoyStrickInWorldDir
  local is_at_rest = is_same_spot(position, seat.last_position)
  seat.last_position = position
  local has_left = not is_same_spot(position, seat.position) and (is_at_rest or stick.x ~= 0 or stick.z ~= 0)
  return has_left or player.LastCastSkillTime ~= seat.cast_time and not sitting.is_idle(player)
end

function sitting.attach(home)
  local last_life = 0
  home:each_frame(function(now)
    local player = ActorManager.Instance.Player
    if not player then return end
    local life = player.ActData.HP
    if life < last_life then last_wound = now end
    last_life = life
    -- A dialogue can open without a touch, such as at the end of a travel.
    if seat and (last_wound == now or dialogue.is_open() or is_disturbed(player)) then stand_up() end
  end)
end

function sitting.register_handlers()
  seat = nil
  bus.on_command("ENTER_THINKING", sit_down)
  bus.on_message(finger_pressed, stand_up)
end

return sitting
