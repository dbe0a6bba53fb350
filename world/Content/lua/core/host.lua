-- Events of the platform host, such as a finished recording or a picked image.

local bus = require("core/bus")
local json = require("core/json")

local host = {}

local call_from_native = 71

-- Calls `callback` with the data of each event of this name, until the game returns to the login screen.
function host.on(name, callback)
  bus.on_message(call_from_native, function(text)
    local event = json.read(text)
    if event.msgName == name then callback(event.data) end
  end)
end

return host
