-- Lets the images "petal_1", "petal_2" and so on drift down from the upper right of a screen.

local petals = {}

-- Spreads numbers evenly over 0 to 1, without a visible pattern.
local function scatter(index, step) return index * step % 1 end

function petals.attach(screen, count)
  local views = {}
  for i = 1, count do views[i] = screen:element("Image", "petal_" .. i) end
  screen:each_frame(function(now)
    for i, view in ipairs(views) do
      local fallen = (now / (9 + 5 * scatter(i, 0.414)) + i / count) % 1
      local wind, sway = 200 + 460 * scatter(i, 0.618), math.sin(now * 1.3 + i * 2)
      view:SetPosition(540 + 150 * scatter(i, 0.732) - wind * fallen + 16 * sway, 1080 - 660 * fallen, true, true)
      view:SetAngle(i * 70 + now * 25 + sway * 35)
      view:SetAlpha(math.min(1, 8 * fallen, 8 * (1 - fallen)))
    end
  end)
end

return petals
