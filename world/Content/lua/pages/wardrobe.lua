-- The wardrobe: tries looks on a figure, including those not found yet, and wears the ones that are in the bag.

local items = require("config/items")
local bus = require("core/bus")
local read_table = require("core/read_table")
local server = require("core/server")
local tr = require("core/tr")
local looks = require("pages/looks")
local petals = require("ui/petals")
local preview = require("ui/preview")
local screen = require("ui/screen")
local turntable = require("ui/turntable")

local wardrobe = {}

-- A tab lists the looks of its slots. Its first card stands for wearing none of them.
local tabs = {
  { button = "tab_robe", name = "wardrobe.robe", slots = { "cloth" } },
  { button = "tab_hat", name = "wardrobe.hat", slots = { "head" }, close_up = true },
  { button = "tab_weapon", name = "wardrobe.weapon", slots = { "weapon" } },
  { button = "tab_wings", name = "wardrobe.wings", slots = { "wing" } },
  { button = "tab_mount", name = "wardrobe.mount", slots = { "mount" }, shows_mount = true },
  { button = "tab_ornament", name = "wardrobe.ornament", slots = { "ornament", "medal", "footprints" } },
}
local next_pose = { stand = "greet", greet = "run", run = "strike", strike = "flourish", flourish = "stand" }
local card_count, petal_count = 5, 9

-- The tutorial points at the button "wear", and looks for its elements only on these messages.
local panel_shown, panel_hidden = 97, 98

-- In degrees. From the front, a mount's head hides its rider.
local start_angle, rider_angle = 15, 50

-- Each keeps the feet on the dais. A rider needs more room, and the framework lowers the camera for footprints.
local cameras = { plain = { fov = 36 }, rider = { back = 6, up = 1, fov = 25 }, footprints = { back = 2, up = 1, fov = 34 } }

-- The open screen, and what the player has chosen on it. `trial` holds a look by slot, or false for none; the other slots
-- show what is worn. `focus` is the look that the lower part describes, or nil for the first card.
local page, state

-- The rows of charactorbaseinfoecont, by id.
local careers = {}

local function looks_of(tab)
  local list = {}
  for _, slot in ipairs(tab.slots) do
    for _, look in ipairs(looks.all) do
      if look.slot == slot then list[#list + 1] = look end
    end
  end
  return list
end

local function is_tried(look)
  local tried = state.trial[look.slot]
  if tried == nil then return looks.is_worn(look.id) end
  return tried == look
end

local function is_worn(look) return looks.is_worn(look.id) end

local function find(list, test)
  for _, look in ipairs(list) do
    if test(look) then return look end
  end
end

local function merge(target, values)
  for name, value in pairs(values) do target[name] = value end
end

local function show_figure()
  state.figure.angle = state.angle
  preview.show(page, "figure", state.figure)
end

-- The player's career with its own robe, head and weapon, even while the player has another shape.
local function plain_figure()
  local career = careers[StaticModuleFunc.GetUserData().roleType] or careers[1]
  local figure = { entity = career.entityID }
  for id, item in pairs(items) do
    if item.model == career.mainhand then figure.weapon = id end
  end
  return figure
end

local function dress_figure()
  local figure = plain_figure()
  for _, tab in ipairs(tabs) do
    for _, look in ipairs(looks_of(tab)) do
      if is_tried(look) then merge(figure, looks.values(look.id)) end
    end
  end
  figure.close_up = state.tab.close_up
  -- A mount would hide what the other tabs show, so there it stays only while the player tries it on.
  if figure.close_up or not (state.tab.shows_mount or state.trial.mount) then figure.mount = nil end
  if figure.mount and not state.figure.mount then state.angle = rider_angle end
  figure.pose = figure.close_up and "stand" or figure.mount and "ride" or state.pose
  if figure.pose ~= "run" then figure.footprints = nil end
  merge(figure, figure.mount and cameras.rider or figure.footprints and cameras.footprints or cameras.plain)
  state.figure = figure
  page:set_visible("dais", not figure.close_up)
  page:set_visible("pose", not (figure.close_up or figure.mount))
  page:set_text("pose", tr("pose." .. state.pose))
  show_figure()
end

local function show_card(index, look, is_chosen, badge)
  page:set_selected("card_" .. index, is_chosen)
  page:set_image("icon_" .. index, look and look.sprite or "tex_wardrobe/none")
  page:set_visible("badge_" .. index, badge ~= nil)
  if badge then page:set_image("badge_" .. index, "tex_wardrobe/" .. badge) end
end

local function show_cards(list)
  for i = 2, card_count do page:set_visible("card_" .. i, list[i - 1] ~= nil) end
  show_card(1, nil, not find(list, is_tried), not find(list, is_worn) and "worn" or nil)
  assert(#list < card_count, "the wardrobe needs more cards")
  for i, look in ipairs(list) do
    show_card(i + 1, look, is_tried(look), is_worn(look) and "worn" or not looks.is_owned(look.id) and "locked" or nil)
  end
end

local function show_details(list)
  local look, action, status = state.focus, nil, nil
  if not look then
    if find(list, is_worn) then action = "looks.take_off" else status = "wardrobe.worn" end
  elseif is_worn(look) then status = "wardrobe.worn"
  elseif looks.is_owned(look.id) then action = "looks.wear"
  else status = "wardrobe.not_owned" end
  page:set_text("name", tr(look and look.name or "wardrobe.plain"))
  page:set_text("about", tr(look and look.about or "wardrobe.plain_about"))
  page:set_text("status", status and tr(status) or "")
  state.show_action(action ~= nil)
  if action then page:set_text("wear", tr(action)) end
end

local function refresh()
  if not screen.is_open(page) then return end
  local list = looks_of(state.tab)
  show_cards(list)
  show_details(list)
  dress_figure()
end

local function select_tab(index)
  state.tab_index, state.tab = index, tabs[index]
  state.focus = find(looks_of(state.tab), is_tried)
  for i, tab in ipairs(tabs) do page:set_selected(tab.button, i == index) end
  refresh()
end

local function try_on(card)
  local look = looks_of(state.tab)[card - 1]
  if card > 1 and not look then return end
  for _, slot in ipairs(look and { look.slot } or state.tab.slots) do state.trial[slot] = look or false end
  if look and look.slot == "footprints" then state.pose = "run" end
  state.focus = look
  refresh()
end

-- Using a look's item puts it on, or takes it off if it is worn.
local function wear()
  for _, look in ipairs(looks_of(state.tab)) do
    local is_affected = state.focus == nil or state.focus == look
    if is_affected and is_worn(look) ~= is_tried(look) and looks.is_owned(look.id) then looks.toggle(look.id) end
  end
end

local function reset()
  state.trial, state.figure, state.pose, state.angle = {}, {}, "stand", start_angle
  select_tab(state.tab_index)
end

local function setup(self)
  page, state = self, { tab_index = 1 }
  state.show_action = screen.on_change(function(is_shown)
    self:set_visible("wear", is_shown)
    bus.post_message(is_shown and panel_shown or panel_hidden)
  end)
  for i, tab in ipairs(tabs) do
    self:set_text(tab.button, tr(tab.name))
    self:on_tap(tab.button, function() select_tab(i) end)
  end
  for i = 1, card_count do self:on_tap("card_" .. i, function() try_on(i) end) end
  self:on_tap("wear", wear)
  self:on_tap("reset", reset)
  self:on_tap("pose", function()
    state.pose = next_pose[state.pose]
    dress_figure()
  end)
  self:close_on_tap("close")
  turntable.attach(self, "figure", function(degrees)
    state.angle = (state.angle + degrees) % 360
    show_figure()
  end)
  petals.attach(self, petal_count)
  reset()
  self.on_close = function()
    page, state = nil, nil
    bus.post_command("FULL_SCREEN_UI_CLOSE")
  end
  -- Stops drawing the world and its overhead names.
  bus.post_command("FULL_SCREEN_UI_OPEN")
end

function wardrobe.open() screen.open("wardrobe_view", setup) end

function wardrobe.register_handlers()
  read_table("CharactorBaseInfoECont", function(rows)
    for _, row in ipairs(rows) do careers[row.id] = row end
  end)
  looks.on_change(refresh)
  -- Leaving a map destroys all actors, and the figure's mount is one of them.
  server.on("TransferSceneRsp", function()
    if page then page:close() end
  end)
end

return wardrobe
