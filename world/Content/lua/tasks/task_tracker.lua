-- The card at the left of the main screen that shows the next step of the current task. A tap takes that step.

local npc_rows = require("config/tables")[9]
local tr = require("core/tr")
local dialogue = require("tasks/dialogue")
local errand = require("tasks/errand")
local task_goals = require("tasks/task_goals")
local tasks = require("tasks/tasks")
local play_sound = require("ui/play_sound")
local screen = require("ui/screen")

local task_tracker = {}

-- Seconds for which the card glows after a change.
local flash_time = 0.8

local sounds = { accepted = "audio_sys_tab", finished = "audio_reward" }

local change_time = -math.huge

local function describe(task, state, progress)
  local talk, goal = tasks.pending_dialogue(), task.goal
  local is_walk_to_npc = (goal.kind == "reach" or goal.kind == "lead") and not goal.talk
  local is_report = state == tasks.reached and not is_walk_to_npc
  if talk then return tr(is_report and "tracker.report" or "tracker.talk", tr(npc_rows[talk.npc].txt)) end
  return goal.count > 1 and tr("tracker.count", tr(goal.text), progress, goal.count) or tr(goal.text)
end

-- Returns the text in the card's corner, and whether the card waits for a tap.
local function hint()
  if dialogue.is_open() then return nil, false end
  if errand.is_running() then return "tracker.travelling", false end
  if task_goals.is_fighting() then return "tracker.fighting", false end
  return task_goals.is_in_dungeon() and "tracker.fight" or "tracker.tap", true
end

local function setup(self)
  local set_glow, set_arrow = self:fader("glow"), self:fader("arrow")
  local show = screen.on_change(function(visible) self:set_visible("go", visible) end)
  local set_hint = screen.on_change(function(key) self:set_text("hint", key and tr(key) or "") end)
  local set_task = screen.on_change(function(task)
    self:set_text("number", tostring(task.id))
    self:set_text("title", tr(task.title))
  end)
  local set_step = screen.on_change(function() self:set_text("aim", describe(tasks.current())) end)
  self:on_tap("go", task_goals.pursue)
  self:each_frame(function(now)
    local task, state, progress = tasks.current()
    show(task ~= nil)
    if not task then return end
    local key, awaits_tap = hint()
    set_task(task)
    set_step(task, state == tasks.in_progress and progress or -state)
    set_hint(key)
    set_arrow(awaits_tap and 0.7 + 0.3 * math.sin(now * 5) or 0)
    set_glow(1 - (now - change_time) / flash_time)
  end)
end

function task_tracker.attach(home) home:attach("task_tracker", setup) end

function task_tracker.register_handlers()
  tasks.on_change(function(change)
    change_time = FrameCallbacks.Time
    if sounds[change] then play_sound(sounds[change]) end
  end)
end

return task_tracker
