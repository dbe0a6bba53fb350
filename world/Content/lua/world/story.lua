-- While a story that the server has started plays, the player can't act, and the screen has only its bars and a skip button.

local stories = require("config/tables")[27]
local bus = require("core/bus")
local tr = require("core/tr")
local screen = require("ui/screen")

local story = {}

local story_changed = 46
local input_disabled, input_enabled = 0, 1
local normal_camera, story_camera = 0, 1

-- In seconds: how long the skip button outlasts its story. It takes the clicks that come too late, which would walk the player
-- back out of the cave.
local late_click_time = 0.5

-- The row of the story that is playing.
local playing

-- The framework draws only the panels of its story camera while a story with `storyUi` plays. The other parts are hidden too,
-- or they would still take taps and show the tutorial's finger. This must be the last part, so that the others exist.
function story.attach(home)
  home:attach("story_view", function(self)
    local show = screen.on_change(function(row)
      -- An open page would not be drawn either, but would take the taps on the skip button.
      if row then screen.close_pages() end
      for _, id in ipairs({ "top", "bottom" }) do self:set_visible(id, row ~= nil) end
      for _, part in ipairs(home.parts) do
        if part.name ~= self.name then part:set_hidden("story", row ~= nil) end
      end
      self.panel:ChangeCanvasCamer(row and story_camera or normal_camera)
      self:set_text("caption", row and row.caption and tr(row.caption) or "")
    end)
    local show_skip = screen.on_change(function(is_visible) self:set_visible("skip", is_visible) end)
    local hide_time = 0
    self:on_tap("skip", function() if playing then StaticModuleFunc.StopStory() end end)
    self:each_frame(function(now)
      if playing then hide_time = now + late_click_time end
      show(playing)
      show_skip(now < hide_time)
    end)
  end)
end

function story.register_handlers()
  playing = nil
  bus.on_message(story_changed, function(node)
    local was_playing = playing
    playing = stories[node.storyId]
    if playing or was_playing then StaticModuleFunc.ChangeModelInputState(playing and input_disabled or input_enabled) end
  end)
end

return story
