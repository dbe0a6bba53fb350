-- Plays the sample world's film, video/cranes.film, on a screen of its own.

local screen = require("ui/screen")

local film = {}

-- Calls `done`, if given, when the film has ended or was skipped. On a machine that can't play videos, that is at once.
function film.play(done)
  screen.open("film_view", function(self)
    local video = VideoManager.CreateInstance(self:element("Image", "paper"):GetGameObject())
    -- If all screens are closed, as on a return to the login, the film ends without calling `done`.
    self.on_close = function() video:StopVideo() end
    video:SetFinishCallBack(function()
      if self.closed then return end
      self.on_close = nil
      self:close()
      if done then done() end
    end)
    -- Decoding takes a moment to start. Until the first frame is there, the world shows instead of an empty sheet of paper.
    local show_paper = screen.on_change(function(is_playing) self:set_visible("paper", is_playing) end)
    self:each_frame(function() show_paper(video:GetCurrentTimeMs() > 0) end)
    self:on_tap("skip", function() video:StopVideo() end)
    video:SetVolume(GameSetting.GetBGMVolume())
    -- In the next frame, because a film that can't be played closes this screen, which is still being set up.
    FrameCallbacks.Add(function()
      if not self.closed then video:PlayVideo("cranes") end
      return false
    end)
  end)
end

return film
