-- The page after the last task.

local screen = require("ui/screen")
local tr = require("core/tr")

local ending = {}

function ending.open()
  screen.open("ending_view", function(self)
    self:set_text("story", tr("ending.story", StaticModuleFunc.GetPlayerActorInfo().NickName))
    self:on_tap("close", function() self:close() end)
  end)
end

return ending
