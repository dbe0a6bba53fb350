-- The gift that a task has promised. Its icon exists only until it is claimed, and counts down until it is ready.

local bus = require("core/bus")
local server = require("core/server")
local icon_bar = require("home/icon_bar")
local tip = require("ui/tip")

local gift = {}

local timer_ran_out = 99

-- The kind of an icon's timer.
local countdown = 0

local is_ready

local function set_ready(ready)
  is_ready = ready
  icon_bar.set_dot("gift", ready)
end

local function update(state)
  local id, seconds = icon_bar.ids.gift, state.dailyTime
  FuncManager.Instance:SetClientFuncState(id, state.lotteryTimes > 0)
  local now = StaticModuleFunc.GetCurrentTimeStamp() // 1000
  MainIconManager.Instance:SetFuncTime(id, { countdown, seconds > 0 and now + seconds or 0 })
  -- The framework writes the first text only at its next tick.
  if seconds > 0 then MainIconManager.Instance:SetTimerText(id, string.format("%02d:%02d", seconds // 60, seconds % 60)) end
  set_ready(state.lotteryTimes > 0 and seconds == 0)
end

function gift.open()
  if is_ready then server.send("OnlineLotteryReq") else tip("gift.wait") end
end

function gift.register_handlers()
  server.on("RoleInitRsp", function() update({ lotteryTimes = 0, dailyTime = 0 }) end)
  server.on("OnlineLotteryUpdateInfoRsp", update)
  server.on("OnlineLotteryRsp", function(response)
    if response.errCode ~= 0 then tip(server.describe_error(response.errCode)) end
  end)
  bus.on_message(timer_ran_out, function(id)
    if id == icon_bar.ids.gift then set_ready(true) end
  end)
end

return gift
