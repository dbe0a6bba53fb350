-- The visit to another server: a card on the main screen that says so and leads home.

local server = require("core/server")
local screen = require("ui/screen")

local abroad = {}

local is_visiting

function abroad.go_home() server.send("BackServerReq") end

function abroad.attach(home)
  home:attach("abroad_card", function(self)
    local show = screen.on_change(function(visible)
      for _, id in ipairs({ "card", "home" }) do self:set_visible(id, visible) end
    end)
    self:on_tap("home", abroad.go_home)
    self:block_taps("card")
    self:each_frame(function() show(is_visiting) end)
  end)
end

function abroad.register_handlers()
  is_visiting = false
  server.on("EnterServerRsp", function() is_visiting = true end)
  server.on("BackServerRsp", function(response) is_visiting = is_visiting and response.errCode ~= 0 end)
end

return abroad
