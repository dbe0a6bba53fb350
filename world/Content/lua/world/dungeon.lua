-- A dungeon's course as the server reports it: a card with the current goal, a line when a phase begins, and the result.

local items = require("config/items")
local bus = require("core/bus")
local server = require("core/server")
local tr = require("core/tr")
local play_sound = require("ui/play_sound")
local screen = require("ui/screen")
local tip = require("ui/tip")

local dungeon = {}

-- By the ids of the layout's phase nodes. `goal` is shown on the card, `line` once when the phase begins. A `tombstone` counts
-- down to the end of the phase, as does each gather point that names its `boss`.
local phases = {
  [201] = { goal = "cave.enter" },
  [202] = { goal = "cave.enter", line = "cave.disguised" },
  [203] = { goal = "cave.boars", line = "cave.found_out" },
  [204] = { goal = "cave.to_gate" },
  [205] = { goal = "cave.gate", line = "cave.gate_opens" },
  [206] = { goal = "cave.gate", line = "cave.fox" },
  [207] = { goal = "cave.lion", line = "cave.lion_wakes" },
  [208] = { goal = "cave.won", tombstone = { entity = 210, point = 4, title = "monster.lion", boss = 1 } },
}

local morph_node_activated = 55
local victory, reward_slots = 1, 3

-- Seconds for which the player can watch the last monster fall before the result covers it.
local result_delay = 1.5

-- The server's last PDupProp; nil outside a dungeon.
local state
local rewards, result_time, result_screen, tombstone_uid

-- Outlasts `state`, which the next map's properties replace before this map is left.
local is_inside

local function clock(seconds) return ("%d:%02d"):format(seconds // 60, seconds % 60) end

local function leave() server.send("LeaveBattleReq") end

-- A reconnect removes the tombstone, and is followed by the whole state.
local function raise_tombstone(tombstone)
  if tombstone_uid then StaticModuleFunc.DestoryCountDownActor(tombstone_uid) end
  local end_time = state.phaseEndTime // 1000
  tombstone_uid = StaticModuleFunc.CreateCountDownActor(tombstone.entity, tombstone.point, tr(tombstone.title), end_time)
  StaticModuleFunc.SetBossRefressTime(tombstone.boss, end_time)
end

local function set_state(response)
  local phase = phases[response.prop.dupPhase]
  state = phase and response.prop
  if state then is_inside = true end
  if phase and phase.tombstone then raise_tombstone(phase.tombstone) end
end

local function open_result()
  local seconds, kills = server.counters(state.statisticCount).seconds or 0, state.killMonsterNum
  -- An open page would show around the result, with dead buttons.
  screen.close_pages()
  result_screen = screen.open("dungeon_result", function(self)
    self:set_text("summary", tr("dungeon.summary", clock(seconds), kills))
    for i = 1, reward_slots do
      local reward = rewards[i]
      self:set_visible("slot_" .. i, reward ~= nil)
      if reward then
        self:set_image("icon_" .. i, items[reward.itemId].sprite)
        self:set_text("count_" .. i, tostring(reward.itemNum))
      end
    end
    self:close_on_tap("stay")
    self:on_tap("leave", leave)
    play_sound("audio_reward")
  end, { undimmed = true })
end

-- Returns the kills that the phase asks for, or the time that is left to get out.
local function describe_progress()
  if phases[state.dupPhase].tombstone then
    return clock(math.max(state.phaseEndTime // 1000 - StaticModuleFunc.GetCurrentTimeStamp() // 1000, 0))
  end
  local counters = server.counters(state.playCount)
  return (counters.quarry or 0) > 0 and ("%d / %d"):format(counters.slain or 0, counters.quarry) or ""
end

function dungeon.attach(home)
  home:attach("dungeon_card", function(self)
    local show = screen.on_change(function(shown, _)
      for _, id in ipairs({ "card", "leave" }) do self:set_visible(id, shown ~= nil) end
      if not shown then return end
      self:set_text("goal", tr(phases[shown.dupPhase].goal))
      self:set_text("progress", describe_progress())
    end)
    self:on_tap("leave", leave)
    self:block_taps("card")
    self:each_frame(function(now)
      show(state, state and StaticModuleFunc.GetCurrentTimeStamp() // 1000)
      if result_time and now >= result_time then
        result_time = nil
        if state then open_result() end
      end
    end)
  end)
end

local function forget()
  if result_screen then result_screen:close() end
  state, rewards, result_time, result_screen, tombstone_uid, is_inside = nil, {}, nil, nil, nil, false
end

-- Automatic battle would otherwise go on hunting in the map outside.
local function on_map_left()
  if is_inside then StaticModuleFunc.ChangeAIState(false) end
  forget()
end

function dungeon.register_handlers()
  forget()
  bus.on_command("LEAVESCENE", on_map_left)
  bus.on_message(morph_node_activated, function(node)
    local player = ActorManager.Instance.Player
    if player then player.ActData.ChModel = node.morphId end
  end)
  server.on("DupPropInitRsp", set_state)
  server.on("DupPropUpdateRsp", set_state)
  server.on("DupPhaseRsp", function(response)
    local phase = phases[response.phase]
    if phase and phase.line then tip(phase.line) end
  end)
  server.on("DupRewardRsp", function(response) rewards = server.known_items(response.rewards) end)
  server.on("FinishDupRsp", function(response)
    if response.result == victory and state then result_time = FrameCallbacks.Time + result_delay end
  end)
end

return dungeon
