-- The framework's notifications: commands, which are names, and messages, which are numbers with an argument.

local bus = {}

local handlers = {}

-- Calls `callback` for each command with this name. The framework keeps subscriptions when the game returns to the login
-- screen, so subscribing again replaces the callback.
function bus.on_command(name, callback)
  if not handlers[name] then NotificationManager.Instance:AddCommand(name, function() handlers[name]() end) end
  handlers[name] = callback
end

-- The same for messages; `callback` receives the argument.
function bus.on_message(id, callback)
  if not handlers[id] then NotificationManager.Instance:AddMessage(id, function(_, argument) handlers[id](argument) end) end
  handlers[id] = callback
end

function bus.post_command(name) NotificationManager.Instance:PostCommand(name) end

function bus.post_message(id, argument) NotificationManager.Instance:PostMessage(id, argument) end

return bus
