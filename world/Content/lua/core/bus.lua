-- The framework's notifications: commands, which are names, and messages, which are numbers with an argument.

local bus = {}

-- Functions that each end a subscription.
local subscriptions = {}

-- Each callback has its own subscription, so that an error in one doesn't stop the others.
local function subscribe(kind, key, handler)
  local framework = NotificationManager.Instance
  framework["Add" .. kind](framework, key, handler)
  subscriptions[#subscriptions + 1] = function() framework["Remove" .. kind](framework, key, handler) end
end

-- Calls `callback` for each command with this name, until the game returns to the login screen.
function bus.on_command(name, callback) subscribe("Command", name, function() callback() end) end

-- The same for messages; `callback` receives the argument.
function bus.on_message(id, callback) subscribe("Message", id, function(_, argument) callback(argument) end) end

-- The framework keeps its subscriptions when the game returns to the login screen, where all modules subscribe again.
function bus.clear()
  for _, unsubscribe in ipairs(subscriptions) do unsubscribe() end
  subscriptions = {}
end

function bus.post_command(name) NotificationManager.Instance:PostCommand(name) end

function bus.post_message(id, argument) NotificationManager.Instance:PostMessage(id, argument) end

return bus
