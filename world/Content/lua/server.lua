-- Messages to and from the game server, as tables, and what the web back end knows.

local json = require("json")

local server = {}

function server.send(name, message)
  NetworkEventManager.Instance:PostNetworkEvent(Messages.IdOf(name), Messages.Encode(name, message or {}))
end

-- Calls back for each message of this name, until the game returns to the login.
function server.on(name, call)
  NetworkEventManager.Instance:RegisterEventHandler(Messages.IdOf(name), function(_, body)
    call(Messages.Decode(name, body))
  end)
end

-- Asks the web back end. The answer has a state, and data or info; without a network there is none.
function server.ask(method, fields, call)
  local form = { "method", method }
  for name, value in pairs(fields) do
    form[#form + 1] = name
    form[#form + 1] = value
  end
  PHPTool.PhpRequire(StaticModuleFunc.GetVornPHPPort(), form, function(text) call(json.read(text)) end)
end

return server
