-- The screen over the game world. It only joins its parts, each of which has a module and a panel of its own.

local bus = require("core/bus")
local server = require("core/server")
local try = require("core/try")
local screen = require("ui/screen")

local home = {}

-- Each has a function attach(screen). Later parts are drawn over earlier ones.
local parts = {
  "home/player_card", "home/small_map", "home/buffs", "home/skill_bar", "home/mount_button", "world/gathering", "world/sitting",
  "tasks/dialogue", "tasks/npcs", "tasks/task_goals", "tasks/task_tracker", "world/companions", "home/icon_bar",
  "home/tutorial", "home/lines", "world/dungeon", "home/abroad", "home/revival", "world/story",
}

function home.open()
  StaticModuleFunc.SetUICanShow(true)
  StaticModuleFunc.SetDupCanShowBlood(true)
  screen.replace_all("home_view", function(self)
    for _, name in ipairs(parts) do require(name).attach(self) end
  end)
end

function home.register_handlers()
  for _, name in ipairs(parts) do
    local register_handlers = require(name).register_handlers
    if register_handlers then register_handlers() end
  end
  -- Preloads the effects of the fights. Leaving a map drops them, so this is repeated on each.
  bus.on_command("ENTERSCENE:OUTDOOR", function() bus.post_command("ENTER_GAME_MSG") end)
  server.on("RoleInitRsp", function()
    try(function() require("pages/settings").apply_defaults() end)
    home.open()
  end)
end

return home
