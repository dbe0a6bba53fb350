-- The first script. The framework calls the global functions that are defined here.

local texts = require("texts")
local items = require("items")

-- A row of a table that the scripts keep, by the table's number. Table 1 has the texts, table 4 the pictures.
function CommonGetExlData(index, key)
  if index == 1 then return texts[key] or "" end
  if index ~= 4 or not items[key] then return {} end
  local id, picture = StaticModuleFunc.CreateTableDataReq(), StaticModuleFunc.CreateTableDataReq()
  id:SetUIntData("id", key)
  picture:SetStringData("img_cn_a", items[key].picture)
  return { id, picture }
end

-- Each has a function "listen" for what it wants to hear of the server.
local subjects = { "login", "home", "bag", "ranking", "chat" }

local function begin()
  for _, name in ipairs(subjects) do require(name).listen() end
  require("login").open()
end

-- 0 when everything is loaded, 1 after each return to the login, 2 at the end.
function main(option)
  if option == 1 then
    -- Who has left the game isn't taken back into it.
    StaticModuleFunc.SetNeedReconnectState(false)
    begin()
  end
  if option ~= 0 then return end
  -- How messages look must be known before the first one.
  StaticModuleFunc.GetProtoPBBytes("messages", function(_, descriptors)
    Messages.Load(descriptors)
    begin()
  end)
end
