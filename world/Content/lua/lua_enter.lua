-- The entry point. The framework calls the global functions defined here.

local language = require("language")
local items = require("items")

-- Returns a row of a script-side config table. Table 1 contains texts, table 4 images.
function CommonGetExlData(index, key)
  if index == 1 then return language.find(key) or "" end
  if index ~= 4 or not items[key] then return {} end
  local id, sprite = StaticModuleFunc.CreateTableDataReq(), StaticModuleFunc.CreateTableDataReq()
  id:SetUIntData("id", key)
  sprite:SetStringData("img_cn_a", items[key].sprite)
  return { id, sprite }
end

-- Each of these modules has a function register_handlers that subscribes to server messages.
local features = { "login", "home", "bag", "ranking", "chat" }

local function start()
  for _, name in ipairs(features) do require(name).register_handlers() end
  require("login").open()
end

-- `option` is 0 when loading has finished, 1 after each return to the login screen, and 2 at shutdown.
function main(option)
  if option == 1 then
    -- Don't reconnect a player who has left the game.
    StaticModuleFunc.SetNeedReconnectState(false)
    start()
  end
  if option ~= 0 then return end
  -- The message descriptors must be loaded before any message is sent or received.
  StaticModuleFunc.GetProtoPBBytes("messages", function(_, descriptors)
    Messages.Load(descriptors)
    start()
  end)
end
