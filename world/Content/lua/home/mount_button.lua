-- Calls the mount and sends it away. While the mount is called, the framework gets on and off by itself.

local read_table = require("core/read_table")
local looks = require("pages/looks")
local screen = require("ui/screen")

local mount_button = {}

-- By map id.
local forbids_riding = {}

-- Neither a fox nor a role in a costume can ride.
local function can_ride()
  if forbids_riding[StaticModuleFunc.CurrentDupID()] then return false end
  for _, item in ipairs(looks.all) do
    if (item.values.morph or item.values.costume) and looks.is_worn(item.id) then return false end
  end
  return true
end

-- The called mount, or else the first that the role owns.
local function find_mount()
  local owned
  for _, item in ipairs(looks.all) do
    if item.slot == "mount" then
      if looks.is_worn(item.id) then return item.id end
      owned = owned or looks.is_owned(item.id) and item.id
    end
  end
  return owned
end

function mount_button.attach(home)
  home:attach("mount_button", function(self)
    local show = screen.on_change(function(mount, is_called)
      self:set_visible("mount", mount and true or false)
      self:set_selected("mount", is_called)
    end)
    self:on_tap("mount", function()
      local mount = find_mount()
      if mount then looks.toggle(mount) end
    end)
    self:each_frame(function()
      local mount = can_ride() and find_mount()
      show(mount, looks.is_worn(mount))
    end)
  end)
end

function mount_button.register_handlers()
  read_table("DupConfigEContCS", function(rows)
    for _, row in ipairs(rows) do forbids_riding[row.id] = row.cantRide == 1 end
  end)
end

return mount_button
