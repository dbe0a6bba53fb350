-- What a player sees in the game until there is a world to walk in: who he is, and the way to everything else.

local screen = require("screen")
local server = require("server")
local careers = require("careers")

local home = {}

local me

local function open()
  screen.go("home_view", function(self)
    self:landscape()
    self:text("sign", (careers[me.roleType] or careers[1]).sign)
    self:text("nick", me.nick)
    self:text("level", me.level .. "级")
    for _, name in ipairs({ "bag", "ranking", "chat", "settings" }) do
      self:tap(name, function() require(name).open() end)
    end
  end)
end

-- To be called each time the scripts begin anew.
function home.listen()
  server.on("RoleInitRsp", function(role)
    me = role
    open()
  end)
end

return home
