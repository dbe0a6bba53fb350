-- Talking to NPCs, and the NPC whom a task lets the player lead.

local rows = require("config/tables")[9]
local bus = require("core/bus")
local dialogue = require("tasks/dialogue")
local errand = require("tasks/errand")
local tasks = require("tasks/tasks")

local npcs = {}

local activate_node, npc_tapped = 5, 75

-- In metres: a led NPC who is further than this from where it belongs is put there. That is outside the camera's view.
local catch_up_distance = 16

local escort_interval = 0.25

local function find(row) return ActorManager.Instance:GetNPCByNPCType(row) end

-- Travels to the NPC who takes the current task further, and opens the dialogue.
function npcs.visit_for_task()
  local task, state = tasks.current()
  local talk, is_offer = tasks.pending_dialogue(), state == tasks.offered
  errand.start(talk.place, function()
    if tasks.pending_dialogue() ~= talk then return end
    dialogue.open(talk, {
      task = task,
      button = is_offer and "dialogue.accept" or "dialogue.claim",
      confirm = is_offer and tasks.accept or tasks.hand_in,
    })
  end)
end

-- An NPC without business for the player has one line: the row's `greeting`, or `farewell` once all tasks are finished.
local function on_tap(data)
  local talk, task, row = tasks.pending_dialogue(), tasks.current(), rows[data.TypeID]
  if talk and talk.npc == data.TypeID then return npcs.visit_for_task() end
  local is_goal = task and not talk and task.goal.kind == "reach" and (task.goal.talk or task.to).npc == data.TypeID
  if is_goal then return require("tasks/task_goals").pursue() end
  local text = tasks.are_all_finished() and row.farewell or row.greeting
  local position = find(data.TypeID).Pos
  local place = { map = StaticModuleFunc.CurrentDupID(), x = position.x, y = position.y, z = position.z }
  local small_talk = { npc = data.TypeID, place = place, lines = { { text = text } } }
  if text then errand.start(place, function() dialogue.open(small_talk) end) end
end

-- The NPC starts at its born node after each reconnect or map change, and forgets its move node with its model.
local function update_escort()
  local task, state = tasks.escort()
  local npc, player = task and state ~= tasks.offered and find(task.from.npc), ActorManager.Instance.Player
  if not (npc and player) then return end
  local is_following, position = state == tasks.in_progress, npc.Pos
  local home = is_following and player.Pos or task.goal.place
  if (position.x - home.x) ^ 2 + (position.z - home.z) ^ 2 > catch_up_distance ^ 2 then npc.Pos = home end
  bus.post_message(activate_node, is_following and task.goal.escort.follow or task.goal.escort.arrive)
end

function npcs.attach(home)
  local next_update = 0
  home:each_frame(function(now)
    if now < next_update then return end
    next_update = now + escort_interval
    update_escort()
  end)
end

function npcs.register_handlers() bus.on_message(npc_tapped, on_tap) end

return npcs
