-- tip("area.safe") shows a text as a line that floats over the world for a moment. The arguments are those of tr.

local bus = require("core/bus")
local tr = require("core/tr")

local show_floating_tip = 40

return function(...) bus.post_message(show_floating_tip, tr(...)) end
