-- The framework's notifications: commands, which are names, and messages, which are numbers with an argument.

local bus = {}

-- The callbacks of each name or number. The framework has one subscription for each list.
local callbacks = {}

local function subscribe(add, key, callback)
  if not callbacks[key] then
    callbacks[key] = {}
    add(NotificationManager.Instance, key, function(_, argument)
      for _, each in ipairs(callbacks[key]) do each(argument) end
    end)
  end
  table.insert(callbacks[key], callback)
end

-- Calls `callback` for each command with this name, until the game returns to the login screen.
function bus.on_command(name, callback)
  subscribe(NotificationManager.Instance.AddCommand, name, function() callback() end)
end

-- The same for messages; `callback` receives the argument.
function bus.on_message(id, callback) subscribe(NotificationManager.Instance.AddMessage, id, callback) end

-- The framework keeps its subscriptions when the game returns to the login screen, where all modules subscribe again.
function bus.clear()
  for key in pairs(callbacks) do callbacks[key] = {} end
end

function bus.post_command(name) NotificationManager.Instance:PostCommand(name) end

function bus.post_message(id, argument) NotificationManager.Instance:PostMessage(id, argument) end

return bus
