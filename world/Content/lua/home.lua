-- The screen over the game world: the player's card, the menu icons and a list of places to travel to.

local screen = require("screen")
local tr = require("tr")
local server = require("server")
local careers = require("careers")

local home = {}

-- A place is a map, one of its nodes, and the distance in metres at which travel stops.
local places = {
  { name = "travel.elder", goal = { 1001, 30, 2 } },
  { name = "travel.meadow", goal = { 1001, 1, 1 } },
  { name = "travel.waterfall", goal = { 1001, 5, 1 } },
  { name = "travel.cave", goal = { 2001, 10, 1 } },
}

local player

local function setup_travel(self)
  local is_open
  local function set_open(open)
    is_open = open
    self.panel:GetButtonViewByID("travel"):SetButtonStatus(open and 1 or 0)
    for i = 1, #places do self:set_visible("place_" .. i, open) end
  end
  self:on_tap("travel", function() set_open(not is_open) end)
  for i, place in ipairs(places) do
    self:set_text("place_" .. i, tr(place.name))
    self:on_tap("place_" .. i, function()
      set_open(false)
      StaticModuleFunc.AddNavigationTask(place.goal, nil, 0, false)
    end)
  end
  set_open(false)
end

function home.open()
  StaticModuleFunc.SetUICanShow(true)
  StaticModuleFunc.SetDupCanShowBlood(true)
  screen.replace_all("home_view", function(self)
    self:set_text("sign", tr((careers[player.roleType] or careers[1]).glyph))
    self:set_text("nick", player.nick)
    self:set_text("level", tr("role.level", player.level))
    for _, name in ipairs({ "bag", "ranking", "chat", "settings" }) do
      self:on_tap(name, function() require(name).open() end)
    end
    setup_travel(self)
  end)
end

-- Called at start-up and after each return to the login or the role selection.
function home.register_handlers()
  server.on("RoleInitRsp", function(role)
    player = role
    require("settings").apply_defaults()
    home.open()
  end)
end

return home
