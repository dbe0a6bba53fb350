-- The player's position in the chain of tasks, as the server reports it. The tasks are defined in tasks/main.tasks.

local bus = require("core/bus")
local server = require("core/server")
local definitions = require("task_data").tasks
local tip = require("ui/tip")

local tasks = { offered = 1, in_progress = 2, reached = 3 }

-- The current task's id, state and progress. The id is 0 until the server has sent them, and past the last task at the end.
local id, state, progress = 0, tasks.offered, 0

local listeners = {}

-- Returns the current task's definition, or nil; then its state and progress.
function tasks.current() return definitions[id], state, progress end

function tasks.are_all_finished() return id > #definitions end

-- Returns the dialogue that takes the current task further, if one does.
function tasks.pending_dialogue()
  local task = definitions[id]
  return task and (state == tasks.offered and task.from or state == tasks.reached and task.to) or nil
end

-- Returns the task whose led NPC is on the map, and that task's state. The NPC stays until the next task is accepted, so it
-- doesn't vanish in front of the player.
function tasks.escort()
  local task, previous = definitions[id], definitions[id - 1]
  if task and task.goal.escort then return task, state end
  if previous and previous.goal.escort and state == tasks.offered then return previous, tasks.reached end
end

-- Calls `callback` with "accepted", "updated" or "finished" and the task, until the game returns to the login screen.
function tasks.on_change(callback) listeners[#listeners + 1] = callback end

function tasks.accept() server.send("AcceptTaskReq", { taskId = id }) end

function tasks.hand_in() server.send("FinishTaskReq", { taskId = id }) end

local function create_item(task)
  local item, dialogue = TaskItem(), tasks.pending_dialogue()
  local place = dialogue and dialogue.place or task.goal.place or task.to.place
  item.taskID, item.taskState, item.npcID = task.id, state, (dialogue or task.goal.talk or task.to).npc
  item.mapId, item.taskPos = place.map, place
  return item
end

-- The framework shows the marks over NPCs and on the maps, creates the led NPC, and runs the tutorial from this list.
local function update_framework()
  local finished, items, escort = {}, {}, tasks.escort()
  for i = 1, id - 1 do finished[i] = i end
  if definitions[id] then items[1] = create_item(definitions[id]) end
  if escort then
    -- A finished task is listed without a state, only for its NPC.
    if escort.id ~= id then items[#items + 1] = TaskItem() end
    items[#items].taskID, items[#items].intArrayData = escort.id, { escort.from.npc }
  end
  local manager = StaticModuleFunc.GetTaskManager()
  manager:SetFinishList(finished)
  manager:ResetList(items)
end

local function set(task_id, doing)
  id, state, progress = task_id, doing and doing.state or tasks.offered, doing and doing.target.progress or 0
  update_framework()
end

local function notify(command, change, task_id)
  bus.post_command(command)
  for _, listener in ipairs(listeners) do listener(change, definitions[task_id]) end
end

local function is_defined(task_id)
  if not definitions[task_id] then print(("Ignored a message about task %d, which is not defined."):format(task_id)) end
  return definitions[task_id] ~= nil
end

local function change_task(doing, command, change)
  if not (doing and is_defined(doing.taskId)) then return end
  set(doing.taskId, doing)
  notify(command, change, id)
end

local function on_response(name, callback)
  server.on(name, function(response)
    if response.errCode == 0 then return callback(response) end
    tip(server.describe_error(response.errCode))
  end)
end

function tasks.register_handlers()
  id, listeners = 0, {}
  server.on("TaskInitRsp", function(response)
    set(#response.finishList + 1, response.doingList[1])
    -- The tutorial checks its conditions only on these commands, and any of them may hold by now.
    for _, command in ipairs({ "ACCEPT_TASK", "UPDATE_TASK", "FINISH_TASK" }) do bus.post_command(command) end
  end)
  server.on("UpdateTaskRsp", function(response) change_task(response.taskList[1], "UPDATE_TASK", "updated") end)
  on_response("AcceptTaskRsp", function(response) change_task(response.task, "ACCEPT_TASK", "accepted") end)
  on_response("FinishTaskRsp", function(response)
    if not is_defined(response.taskId) then return end
    set(response.taskId + 1)
    notify("FINISH_TASK", "finished", response.taskId)
  end)
end

return tasks
