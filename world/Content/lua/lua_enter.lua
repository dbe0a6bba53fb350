-- The first script. The framework calls the global functions that are defined here.

local login = require("login")
local texts = require("texts")

-- A row of a table that the scripts keep, by the table's number. Table 1 has the texts.
function CommonGetExlData(index, key)
  if index == 1 then return texts[key] or "" end
  return {}
end

-- 0 when everything is loaded, 1 after each return to the login, 2 at the end.
function main(option)
  if option ~= 2 then login.open() end
end
