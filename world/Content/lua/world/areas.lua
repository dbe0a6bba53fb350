-- A line of text when the player crosses the border of the village or of a patch of thorns.

local bus = require("core/bus")
local tip = require("ui/tip")

local areas = {}

local snare_entered, snare_left = 86, 87

function areas.register_handlers()
  bus.on_command("IN_SAFE_AERA_CHANG_TYPE", function() tip("area.safe") end)
  bus.on_command("OUT_SAFE_AERA_CHANG_TYPE", function() tip("area.unsafe") end)
  -- The framework also reports "outside" whenever a map starts.
  local is_in_snare = false
  bus.on_command("LEAVESCENE", function() is_in_snare = false end)
  bus.on_message(snare_entered, function()
    is_in_snare = true
    tip("area.thorns")
  end)
  bus.on_message(snare_left, function()
    if is_in_snare then tip("area.no_thorns") end
    is_in_snare = false
  end)
end

return areas
