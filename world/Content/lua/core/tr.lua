-- tr("bag.count", 3) returns a text from the folder "texts" in the player's language, with its placeholders filled.

local language = require("core/language")

return function(key, ...)
  local text = language.find(key) or tostring(key)
  return select("#", ...) > 0 and text:format(...) or text
end
