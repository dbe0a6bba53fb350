-- The player's portrait, level, life, experience and fighting mode, and the flashes for a wound and a new level.

local bus = require("core/bus")
local plain = require("core/plain")
local read_table = require("core/read_table")
local server = require("core/server")
local tr = require("core/tr")
local avatar = require("pages/avatar")
local play_sound = require("ui/play_sound")
local screen = require("ui/screen")
local tip = require("ui/tip")

local player_card = {}

local attack_policy_changed, items_picked_up = 41, 66

-- By the server's fighting mode, whose numbers are those of the framework's attack policies. `next` is the mode after a tap.
local peace, all = 1, 3
local modes = {
  [peace] = { name = "mode.peace", ink = "#a8cbb7", next = all },
  [all] = { name = "mode.all", ink = "#e08a69", next = peace },
}

-- Durations in seconds. Below the fraction `low_life`, the edges of the screen keep pulsing.
local wound_time, banner_time, low_life = 0.45, 2.4, 0.25

-- The experience that leads from each level to the next.
local exp_needed = {}

local role, level_up_time

local function setup_life(self)
  local bar, set_wound = self:element("Image", "life"), self:fader("wound")
  local last_life, wound_end, fraction = 0, 0, 1
  local set_life = screen.on_change(function(life, full)
    if life < last_life then wound_end = FrameCallbacks.Time + wound_time end
    last_life, fraction = life, life / math.max(full, 1)
    self:set_text("life_text", life .. " / " .. full)
  end)
  self:each_frame(function(now)
    local data = StaticModuleFunc.GetPlayerActorInfo()
    if data then set_life(data.HP, data.MaxHP) end
    -- In every frame, because the bar ignores it until its material has loaded.
    bar:SetPercentSize(fraction)
    local pulse = fraction > 0 and fraction < low_life and 0.5 + 0.2 * math.sin(now * 6) or 0
    set_wound(math.max(pulse, (wound_end - now) / wound_time * (1 - fraction / 2)))
  end)
end

local function setup_level(self)
  local bar, set_banner, set_title = self:element("Image", "exp"), self:fader("banner"), self:fader("banner_text")
  local set_level = screen.on_change(function(level)
    self:set_text("level", tostring(level))
    self:set_text("banner_text", tr("fight.level_up", level))
  end)
  self:each_frame(function(now)
    set_level(role.level)
    bar:SetFillAmount(role.exp / (exp_needed[role.level] or math.huge))
    local age = now - level_up_time
    local alpha = (banner_time - age) * 2
    set_banner(alpha)
    set_title(math.min(alpha, age * 6 - 0.6))
    if alpha > 0 then self:element("Image", "banner"):SetFillAmount(math.min(age * 5, 1)) end
  end)
end

local function setup_mode(self)
  local current = peace
  local show = screen.on_change(function(number)
    current = modes[number] and number or peace
    self:set_text("mode_name", tr(modes[current].name))
    self:element("Image", "mode_card"):SetColorByString(modes[current].ink)
    -- Without an attack policy, no actor can be targeted.
    bus.post_message(attack_policy_changed, current + 0.0)
  end)
  self:on_tap("mode", function()
    local mode = modes[current].next
    server.send("SetPkModeReq", { pkMode = mode })
    -- Strikes at a newcomer do nothing, which would look like a broken mode.
    if mode == all then tip("mode.rule") end
  end)
  self:each_frame(function()
    local data = StaticModuleFunc.GetPlayerActorInfo()
    show(data and data.PKMode)
  end)
end

function player_card.attach(home)
  home:attach("player_card", function(self)
    avatar.show(self)
    self:set_text("nick", plain(role.nick))
    setup_life(self)
    setup_level(self)
    setup_mode(self)
    self:block_taps("card")
    self:block_taps("frame")
  end)
end

function player_card.register_handlers()
  read_table("CharactorExpECont", function(rows)
    for _, row in ipairs(rows) do exp_needed[row.lvl] = row.expmax end
  end)
  server.on("RoleInitRsp", function(response) role, level_up_time = response, -math.huge end)
  server.on("AddExpRsp", function(response)
    if response.level > role.level then
      level_up_time = FrameCallbacks.Time
      play_sound("audio_levelup")
    end
    role.level, role.exp = response.level, response.exp
  end)
  bus.on_message(items_picked_up, function() play_sound("audio_reward") end)
end

return player_card
