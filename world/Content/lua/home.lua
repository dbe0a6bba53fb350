-- The home screen, a placeholder for the game world: shows the player's character and the menu buttons.

local screen = require("screen")
local tr = require("tr")
local server = require("server")
local careers = require("careers")

local home = {}

local player

function home.open()
  screen.replace_all("home_view", function(self)
    self:fit_landscape()
    self:set_text("sign", tr((careers[player.roleType] or careers[1]).glyph))
    self:set_text("nick", player.nick)
    self:set_text("level", tr("role.level", player.level))
    for _, name in ipairs({ "bag", "ranking", "chat", "settings" }) do
      self:on_tap(name, function() require(name).open() end)
    end
  end)
end

-- Called at start-up and after each return to the login screen.
function home.register_handlers()
  server.on("RoleInitRsp", function(role)
    player = role
    home.open()
    -- The server sends no map yet, so no map start hides the waiting screen.
    StaticModuleFunc.HideLoadingScreen()
  end)
end

return home
