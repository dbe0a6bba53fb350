-- What a tap on the tracker does for each kind of goal, and what follows when a task changes.

local dialogue = require("tasks/dialogue")
local ending = require("tasks/ending")
local errand = require("tasks/errand")
local film = require("tasks/film")
local npcs = require("tasks/npcs")
local tasks = require("tasks/tasks")
local duel = require("world/duel")

local task_goals = {}

-- Seconds for which automatic battle goes on after the last kill, to pick up the drops.
local loot_time = 2.5

-- Seconds in which the player sees the last reward, before the ending opens.
local ending_delay = 4

-- True while the player travels to a goal that ends in a dialogue.
local talks_on_arrival

-- The game times at which automatic battle stops and the ending opens, or nil.
local battle_end, ending_time

local function fight() StaticModuleFunc.ChangeAIState(true) end

local function walk_and_talk(task)
  local talk = task.goal.talk
  talks_on_arrival = not talk
  errand.start(task.goal.place, talk and function() dialogue.open(talk) end)
end

-- Whether the player is inside the dungeon that the task in progress asks to clear.
function task_goals.is_in_dungeon()
  local task, state = tasks.current()
  return state == tasks.in_progress and task.goal.kind == "clear" and StaticModuleFunc.CurrentDupID() == task.goal.target
end

-- Whether automatic battle is working on the current task.
function task_goals.is_fighting()
  local task, state = tasks.current()
  local is_hunt = state == tasks.in_progress and task.goal.kind == "kill"
  return StaticModuleFunc.IsAIActive() and (is_hunt or battle_end ~= nil or task_goals.is_in_dungeon())
end

local pursuits = {
  reach = walk_and_talk,
  lead = walk_and_talk,
  kill = function(task) errand.start(task.goal.place, fight) end,
  -- A dungeon begins with a story, so the battle needs another tap.
  clear = function(task) if task_goals.is_in_dungeon() then fight() else errand.start({ map = task.goal.target }) end end,
  duel = function(task) errand.start({ map = task.to.place.map }, duel.start) end,
}

-- Takes the next step of the current task.
function task_goals.pursue()
  local task = tasks.current()
  talks_on_arrival, battle_end = false, nil
  if tasks.pending_dialogue() then npcs.visit_for_task()
  elseif task then pursuits[task.goal.kind](task) end
end

local function on_change(change, task)
  local _, state = tasks.current()
  if change == "accepted" and task.film then film.play() end
  if change == "finished" and tasks.are_all_finished() then ending_time = FrameCallbacks.Time + ending_delay end
  if change ~= "updated" or state ~= tasks.reached then return end
  if task.goal.kind == "kill" or task.goal.kind == "clear" then battle_end = FrameCallbacks.Time + loot_time end
  if talks_on_arrival and errand.is_running() then task_goals.pursue() end
end

function task_goals.attach(home)
  home:each_frame(function(now)
    errand.update(now)
    if battle_end and now >= battle_end then
      battle_end = nil
      StaticModuleFunc.ChangeAIState(false)
    end
    if ending_time and now >= ending_time and ActorManager.Instance.Player then
      ending_time = nil
      ending.open()
    end
  end)
end

function task_goals.register_handlers()
  talks_on_arrival, battle_end, ending_time = false, nil, nil
  errand.register_handlers()
  tasks.on_change(on_change)
end

return task_goals
