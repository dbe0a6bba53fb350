-- Sends and receives game server messages as Lua tables, and calls the web API.

local items = require("config/items")
local errors = require("config/tables")[3]
local json = require("core/json")
local tr = require("core/tr")

local server = {}

-- Seconds after which a web request without a response has failed.
local web_timeout = 15

-- False on the login and role screens.
local is_in_world = false

function server.send(name, message)
  NetworkEventManager.Instance:PostNetworkEvent(Messages.IdOf(name), Messages.Encode(name, message or {}))
end

local function subscribe(name, in_world, callback)
  NetworkEventManager.Instance:RegisterEventHandler(Messages.IdOf(name), function(_, body)
    if is_in_world == in_world then callback(Messages.Decode(name, body)) end
  end)
end

-- Calls `callback` for each message with this name, until the game returns to the login screen. Late messages about a world that
-- the role has left are ignored: they would open pages over the role selection.
function server.on(name, callback) subscribe(name, true, callback) end

-- The same for responses to the login and role screens. In the world, they would bring back screens from which the server allows
-- no way on.
function server.on_login(name, callback) subscribe(name, false, callback) end

-- Must be called before other modules subscribe: RoleInitRsp is the first message about the world.
function server.register_handlers()
  is_in_world = false
  server.on_login("RoleInitRsp", function() is_in_world = true end)
end

-- Returns the message for an error code of the game server.
function server.describe_error(code) return errors[code] and tr(errors[code].text) or tr("error.refused", code) end

-- Returns the entries of a message's list whose `itemId` is an item that can be shown. A newer server may know others.
function server.known_items(list)
  local known = {}
  for _, entry in ipairs(list) do
    if (items[entry.itemId] or {}).name then known[#known + 1] = entry
    else print(("Ignored item %d, which is not defined."):format(entry.itemId)) end
  end
  return known
end

-- Converts a message's list of keys and values, such as a map's `playCount`, to a table.
function server.counters(list)
  local values = {}
  for _, entry in ipairs(list) do values[entry.key] = entry.value end
  return values
end

-- Calls the web API. `callback` is called once: the response has `state`, and `data` or `info`. If none arrives in time, the
-- info is "no_response", and a late response is ignored.
function server.web_request(method, fields, callback)
  local form = { "method", method }
  for name, value in pairs(fields) do
    form[#form + 1] = name
    form[#form + 1] = value
  end
  local is_done, deadline = false, FrameCallbacks.Time + web_timeout
  local function finish(response)
    if is_done then return end
    is_done = true
    callback(response)
  end
  FrameCallbacks.Add(function()
    if FrameCallbacks.Time >= deadline then finish({ state = "failed", info = "no_response" }) end
    return not is_done
  end)
  PHPTool.PhpRequire(StaticModuleFunc.GetVornPHPPort(), form, function(text) finish(json.read(text)) end)
end

return server
