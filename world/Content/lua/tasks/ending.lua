-- The page after the last task.

local tr = require("core/tr")
local screen = require("ui/screen")

local ending = {}

function ending.open()
  screen.open("ending_view", function(self)
    self:set_text("story", tr("ending.story", StaticModuleFunc.GetUserData().Name))
    self:close_on_tap("close")
  end)
end

return ending
