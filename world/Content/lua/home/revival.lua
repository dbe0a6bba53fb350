-- While the player is dead, the world is grey and a panel offers to get up again.

local bus = require("core/bus")
local server = require("core/server")
local screen = require("ui/screen")

local revival = {}

-- The server's revival types.
local at_born_point, on_the_spot = 1, 2

-- Seconds for which the player can watch the fall before the panel covers it.
local panel_delay = 1.2

-- Follows the player's state rather than the death message, which a player who enters a map dead never receives.
function revival.attach(home)
  home:attach("revival_view", function(self)
    local death_time
    local set_dead = screen.on_change(function(is_dead)
      death_time = is_dead and FrameCallbacks.Time
      bus.post_command(is_dead and "ReliveViewOpen" or "ReliveViewClose")
    end)
    self.on_close = function() set_dead(false) end
    local show = screen.on_change(function(visible)
      -- An open page would cover the buttons.
      if visible then screen.close_pages() end
      -- The buttons too: a hidden parent leaves their touch areas active.
      for _, id in ipairs({ "board", "here", "back" }) do self:set_visible(id, visible) end
    end)
    self:on_tap("here", function() server.send("ReliveReq", { reliveType = on_the_spot }) end)
    self:on_tap("back", function() server.send("ReliveReq", { reliveType = at_born_point }) end)
    self:each_frame(function(now)
      local player = ActorManager.Instance.Player
      set_dead(player ~= nil and player.IsDead)
      show(death_time and now >= death_time + panel_delay)
    end)
  end)
end

function revival.register_handlers() bus.on_command("playerRelive", StaticModuleFunc.PlayerRelive) end

return revival
