-- The duel in the arena: the challenge, the bars and the clock, and the result. The server fixes the outcome and the combat
-- powers before the map loads, and the framework's robots act it out. Meanwhile the duel's screen replaces the main screen.

local careers = require("config/careers")
local bus = require("core/bus")
local server = require("core/server")
local tr = require("core/tr")
local play_sound = require("ui/play_sound")
local preview = require("ui/preview")
local screen = require("ui/screen")

local duel = {}

local duel_map, victory = 3001, 1

-- Items are ids of items.lua. A career's entity has the career's id.
local partner = { name = "duel.partner", career = 2, head = 4102, cloth = 4007, weapon = 1004 }
local rival = { name = "duel.rival", career = 1, head = 4106, cloth = 4010, weapon = 1008 }

-- In the order of GetRobHpArray.
local bars = { "own", "partner", "rival" }

-- In seconds. A fight takes about half of the time limit.
local time_limit, banner_time, bar_interval, result_delay = 30, 1.4, 0.1, 1.6

-- The server's counters for the duel that is about to load, by key.
local terms

-- While the duel's map is loaded: the times at which the fight started and was reported as over, and then its result.
local bout

-- True from a tap on "again" until the valley has loaded and the challenge reopens.
local wants_rematch

local function look_of(fighter)
  return { fighter.weapon, 0, fighter.cloth, fighter.head, 0, -1, fighter.career, careers[fighter.career].sex }
end

local function show_figure(self, id, fighter, angle)
  preview.show(self, id, {
    entity = fighter.career, head = fighter.head, cloth = fighter.cloth, weapon = fighter.weapon, angle = angle,
  })
end

function duel.is_running() return bout ~= nil end

-- Opens the challenge.
function duel.start()
  -- Read now: a map change can destroy the actor before the panel has loaded.
  local player = ActorManager.Instance.Player.ActData
  local own = { career = player.TypeID, head = player.headID, cloth = player.bodyID, weapon = player.mainHandID }
  screen.open("duel_intro", function(self)
    self:set_text("own_name", StaticModuleFunc.GetUserData().Name)
    show_figure(self, "own", own, -25)
    show_figure(self, "partner", partner, -25)
    show_figure(self, "rival", rival, 25)
    self:close_on_tap("later")
    self:on_tap("fight", function()
      self:close()
      StaticModuleFunc.ChangeAIState(false)
      StaticModuleFunc.EnterDung(duel_map)
    end)
  end)
end

local function open_result(has_won)
  screen.open("duel_result", function(self)
    self:set_text("title", tr(has_won and "duel.won" or "duel.lost"))
    self:set_text("line", tr(has_won and "duel.won_line" or "duel.lost_line"))
    self:set_visible("leave", has_won)
    self:set_visible("give_up", not has_won)
    self:set_visible("again", not has_won)
    for _, id in ipairs({ "leave", "give_up", "again" }) do
      self:on_tap(id, function()
        -- The framework creates the fighters only when the map loads, so the way to another duel leads through the valley.
        wants_rematch = id == "again"
        server.send("LeaveBattleReq")
      end)
    end
    if has_won then play_sound("audio_levelup") end
  end, { undimmed = true })
end

-- The server responds with the result.
local function report_end()
  if not (bout and bout.start_time) or bout.end_time then return end
  bout.end_time = FrameCallbacks.Time
  server.send("DupFinishNodeReq", { nodeId = 0 })
end

local function setup_bars(self)
  local next_update, fractions = 0, { 1, 1, 1 }
  self:set_text("own_name", StaticModuleFunc.GetUserData().Name)
  self:set_image("own_portrait", careers.of(StaticModuleFunc.GetUserData().roleType).portrait)
  self:each_frame(function(now)
    if bout.start_time and now >= next_update then
      next_update = now + bar_interval
      local values = StaticModuleFunc.GetRobHpArray()
      for i, id in ipairs(bars) do
        local life, full = values[2 * i - 1], values[2 * i]
        fractions[i] = life / math.max(full, 1)
        self:set_text(id .. "_life", life .. " / " .. full)
      end
    end
    -- In every frame, because a bar ignores it until its material has loaded.
    for i, id in ipairs(bars) do self:element("Image", id):SetPercentSize(fractions[i]) end
  end)
end

local function setup_clock(self)
  local set_banner, set_title = self:fader("banner"), self:fader("banner_text")
  local set_clock = screen.on_change(function(seconds) self:set_text("clock", tostring(seconds)) end)
  local set_skip = screen.on_change(function(visible) self:set_visible("skip", visible) end)
  self:on_tap("skip", report_end)
  self:each_frame(function(now)
    local age = bout.start_time and (bout.end_time or now) - bout.start_time or 0
    local alpha = bout.end_time and 0 or (banner_time - age) * 3
    set_banner(alpha)
    set_title(alpha)
    set_clock(math.max(math.ceil(time_limit - age), 0))
    set_skip(age > banner_time and not bout.end_time)
    if age >= time_limit then report_end() end
    if bout.result and now >= bout.end_time + result_delay then
      open_result(bout.result == victory)
      bout.result = nil
    end
  end)
end

-- The framework appends fighters until their map is left, so they are handed over only once that map is being entered.
local function on_loading()
  if StaticModuleFunc.CurrentDupID() ~= duel_map then return end
  StaticModuleFunc.SetCurrentRobInfo2(look_of(rival), look_of(partner),
    { terms.power, terms.wins, terms.partnerPower, terms.rivalPower }, { tr(partner.name), tr(rival.name) })
end

local function on_loaded()
  if StaticModuleFunc.CurrentDupID() == duel_map then
    bout = {}
    -- The duel's screen has its own bar for the rival.
    StaticModuleFunc.SetDupCanShowBlood(false)
    screen.replace_all("duel_view", function(self)
      setup_bars(self)
      setup_clock(self)
    end)
  elseif bout then
    require("home/home").open()
    bout = nil
  end
end

local function on_started()
  if bout then bout.start_time = FrameCallbacks.Time
  elseif wants_rematch then duel.start() end
  wants_rematch = false
end

function duel.register_handlers()
  terms, bout, wants_rematch = {}, nil, false
  bus.on_command("ENTERLOADING", on_loading)
  bus.on_command("ENTERSCENE:OUTDOOR", on_loaded)
  bus.on_command("ROB_PVP_END", report_end)
  server.on("WaitForStartRsp", on_started)
  server.on("DupPropInitRsp", function(response) terms = server.counters(response.prop.playCount) end)
  server.on("FinishDupRsp", function(response)
    if not (bout and bout.end_time) then return end
    bout.result = response.result
    StaticModuleFunc.SetRobPVPLoserDie()
  end)
end

return duel
