-- Turns a previewed figure by dragging. After a flick it spins on, and slows down.

local turntable = {}

local degrees_per_pixel = 0.6

-- The rate at which a spin decays, per second; and the speeds, in degrees per second, that it keeps between.
local friction, min_speed, max_speed = 4, 4, 720

-- Calls `on_turn(degrees)` in every frame in which the figure turns, with the change of its angle.
function turntable.attach(screen, id, on_turn)
  local is_held, dragged, speed, last_time = false, 0, 0, nil
  screen:on_drag(id, function(dx)
    is_held = dx ~= nil
    dragged = dragged - (dx or 0) * degrees_per_pixel
  end)
  screen:each_frame(function(now)
    local delta = now - (last_time or now)
    last_time = now
    if delta <= 0 then return end
    local turn = dragged
    if is_held or dragged ~= 0 then
      -- Averaged, because a pointer does not report a move in every frame.
      speed = math.max(-max_speed, math.min(max_speed, (speed + dragged / delta) / 2))
    else
      speed = math.abs(speed) > min_speed and speed * math.exp(-friction * delta) or 0
      turn = speed * delta
    end
    dragged = 0
    if turn ~= 0 then on_turn(turn) end
  end)
end

return turntable
