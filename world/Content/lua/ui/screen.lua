-- A stack of screens. A screen wraps a UI panel and has helpers to fill it and handle input.
--
--   local screen = require("ui/screen")
--
--   screen.open("bag_view", function(self)
--     self:set_text("title", tr("bag.title"))
--     self:close_on_tap("close")
--   end)
--
-- The most recently opened screen is on top and receives the taps.

local try = require("core/try")

local screen = {}
screen.__index = screen

-- Ordered from bottom to top.
local stack = {}

-- Lower touch levels are hit first, so each screen blocks the screens below it.
-- The bottom screen shares its grade of levels (141 to 160) with the stick, which it would otherwise block.
local function touch_level(depth) return depth == 1 and 150 or 101 - 20 * math.min(depth, 5) end

local function create(name, depth) return setmetatable({ name = name, depth = depth, parts = {}, hiders = {} }, screen) end

local function apply_hiders(self)
  if not self.panel then return end
  if next(self.hiders) then self.panel:Hide() else self.panel:Show() end
end

-- By name, the screen that last asked for a panel that is still loading. All screens of a name get the same panel.
local loading = {}

-- A screen that dims the world also blocks the keys that walk and cast. News of gained items waits while any page is open.
local function update_world()
  local is_dimmed, has_page = false, false
  for _, each in ipairs(stack) do
    is_dimmed = is_dimmed or each.dims
    has_page = has_page or each.depth > 1 and each.panel ~= nil
  end
  StaticModuleFunc.SetKeyboardActive(not is_dimmed)
  ItemAddManager.Instance:SetPaused(has_page)
end

-- Runs `setup`. If it fails, the page closes, and the error names the panel. The bottom screen stays: it has nothing below it.
local function set_up(self, setup)
  -- Unlike pcall, this keeps the stack of the error.
  local _ <close> = setmetatable({}, { __close = function(_, failure)
    if not failure then return end
    if self.depth > 1 then self:close() end
    error(("The panel %s failed to open. %s"):format(self.name, failure), 0)
  end })
  setup(self)
end

local function load_panel(self, setup)
  loading[self.name] = self
  StaticModuleFunc.LoadCompInstance(self.name, function(_, panel)
    if loading[self.name] ~= self then return end
    loading[self.name] = nil
    if self.closed then return StaticModuleFunc.RecycleCompInstance(panel) end
    self.panel = panel
    panel:SetCanvasSortingOrder(10 * self.depth)
    set_up(self, setup)
    if self.closed then return end
    -- Only now: a panel that can't be loaded must not leave the world dimmed.
    if self.is_dialog then
      self.dims = true
      BlackImgManager.Instance:ShowBlackImg(10 * self.depth - 1, "")
    end
    update_world()
    apply_hiders(self)
  end)
  return self
end

local function release_panel(self)
  self.closed = true
  for _, part in ipairs(self.parts) do release_panel(part) end
  if self.panel then StaticModuleFunc.RecycleCompInstance(self.panel) end
  -- The screens below must close even if this fails.
  if self.on_close then try(self.on_close) end
end

-- Opens a panel on top of the stack. `setup` is called once the panel has loaded, before it is shown.
-- The screens below are dimmed, unless `options.undimmed` is set. An open screen of the same name is closed first.
function screen.open(name, setup, options)
  for _, other in ipairs(stack) do
    if other.name == name then other:close() end
  end
  local depth = #stack + 1
  stack[depth] = create(name, depth)
  stack[depth].is_dialog = depth > 1 and not (options and options.undimmed)
  return load_panel(stack[depth], setup)
end

-- Opens another panel as a part of this screen. The part has all the helpers of a screen, and closes with it.
function screen:attach(name, setup)
  local part = create(name, self.depth)
  self.parts[#self.parts + 1] = part
  return load_panel(part, setup)
end

-- A hidden screen is not drawn and takes no taps, and the tutorial doesn't point at it. Its parts are not affected.
-- `hider` names the caller: the screen shows again once none of them hides it.
function screen:set_hidden(hider, hidden)
  self.hiders[hider] = hidden or nil
  apply_hiders(self)
end

-- Closes all screens, then opens a panel.
function screen.replace_all(name, setup)
  screen.close_all()
  return screen.open(name, setup)
end

-- Closes all screens but the bottom one.
function screen.close_pages()
  if stack[2] then stack[2]:close() end
end

function screen.close_all()
  for i = #stack, 1, -1 do stack[i]:close() end
end

-- Closes this screen and all screens above it.
function screen:close()
  if self.closed then return end
  for i = #stack, self.depth, -1 do
    local top = table.remove(stack)
    if top.dims then BlackImgManager.Instance:HideBlackImg() end
    release_panel(top)
  end
  update_world()
end

-- Check this in message handlers: a response may arrive after the screen has closed. `page` may be nil.
function screen.is_open(page) return page ~= nil and page.panel ~= nil and not page.closed end

-- Returns an element by its kind, such as "Button" or "RawImage", and its id.
function screen:element(kind, id)
  local panel = self.panel
  return panel["Get" .. kind .. "ViewByID"](panel, id) or error(("The panel %s has no %s '%s'."):format(self.name, kind, id), 2)
end

-- Calls `callback` with the position in pixels when the element is tapped.
function screen:on_tap_at(id, callback)
  self.panel:RegistButtonTrigger(id, touch_level(self.depth), nil, nil, function(_, position) callback(position) end)
end

-- Calls `callback` without arguments when the element is tapped.
function screen:on_tap(id, callback) self:on_tap_at(id, function() callback() end) end

function screen:close_on_tap(id) self:on_tap(id, function() self:close() end) end

-- Calls `callback` as soon as the element is touched, for buttons that must not wait for the release.
function screen:on_press(id, callback)
  self.panel:RegistButtonTrigger2(id, self.name .. "|" .. id, touch_level(self.depth), function() callback() end)
end

-- Calls `press` when the element is touched; then `release` when it is let go, or `cancel` if the touch leaves it first.
function screen:on_hold(id, press, release, cancel)
  local function plain(callback) return function() callback() end end
  self.panel:RegistButtonTrigger(id, touch_level(self.depth), plain(press), nil, plain(release), plain(cancel), plain(cancel))
end

-- Calls `callback(dx)` while the element is dragged, with the distance in reference pixels, and `callback(nil)` at the end.
function screen:on_drag(id, callback)
  local last_x
  local function press(_, position) last_x = position.x end
  local function move(_, position)
    if last_x then callback((position.x - last_x) / UIRoot.ScaleFactorBaseOn720) end
    last_x = position.x
  end
  local function release()
    last_x = nil
    callback(nil)
  end
  -- One level lower in priority than the buttons, which may overlap the element.
  self.panel:RegistButtonTrigger(id, touch_level(self.depth) + 1, press, move, release, release, release)
end

-- Keeps taps on an element that has no function from walking the player to the ground behind it.
function screen:block_taps(id)
  self.panel:RegistButtonTrigger2(id, self.name .. "|" .. id, touch_level(self.depth) + 1, nil)
end

-- Calls `callback` with the game time in seconds: now, and then in every frame until the screen closes.
function screen:each_frame(callback)
  callback(FrameCallbacks.Time)
  FrameCallbacks.Add(function()
    if not self.closed then callback(FrameCallbacks.Time) end
    return not self.closed
  end)
end

-- Returns a function that passes its arguments on to `apply` only if they differ from the last ones. Use it in each_frame:
-- setting a text or a sprite rebuilds the element.
function screen.on_change(apply)
  local is_set, last_a, last_b
  return function(a, b)
    if is_set and a == last_a and b == last_b then return end
    is_set, last_a, last_b = true, a, b
    apply(a, b)
  end
end

-- Returns a function for each_frame that sets an element's opacity, and hides the element at 0 or less.
function screen:fader(id)
  local set_visible = screen.on_change(function(visible) self:set_visible(id, visible) end)
  -- Looked up once: each string that is passed to the framework becomes garbage there.
  local element = self:element("", id)
  return function(alpha)
    set_visible(alpha > 0)
    if alpha > 0 then element:SetAlpha(math.min(alpha, 1)) end
  end
end

-- Calls `callback` when Enter is pressed in an input field.
function screen:on_enter(id, callback) self:element("Inputfield", id):SetOnSubmit(callback) end

function screen:focus(id) self:element("Inputfield", id):SetInputActive(true) end

-- Makes Tab cycle through the input fields with these ids.
function screen:set_tab_order(...)
  local ids = { ... }
  for i, id in ipairs(ids) do
    self:element("Inputfield", id):SetOnTab(function() self:focus(ids[i % #ids + 1]) end)
  end
end

-- Works for text elements, buttons and input fields.
function screen:set_text(id, text)
  local panel = self.panel
  local button, field = panel:GetButtonViewByID(id), panel:GetInputfieldViewByID(id)
  if button then button:SetText(text)
  elseif field then field:SetText(text)
  else panel:SetTextByID(id, text) end
end

-- Returns the trimmed text of an input field.
function screen:get_input(id)
  return self:element("Inputfield", id):GetInputTextContent():match("^%s*(.-)%s*$")
end

function screen:set_image(id, sprite) self.panel:SetImageSpriteByID(id, sprite) end

function screen:set_visible(id, visible) self.panel:SetIDActive(id, visible ~= false) end

function screen:set_selected(id, selected) self:element("Button", id):SetButtonStatus(selected and 1 or 0) end

-- Selects one of the buttons "<name>_1" to "<name>_<count>" and deselects the others.
function screen:select_button(name, selected, count)
  for i = 1, count do self:set_selected(name .. "_" .. i, i == selected) end
end

-- Converts a list entry to update requests for its cell. Keys are element ids. A boolean sets visibility, a table sets
-- item properties, and any other value sets the text or sprite:
--   { nick = "Mira", medal = false, item = { 1001, 3 } }
local function update_requests(entry)
  local list = {}
  local function add(setter, id, value)
    local request = StaticModuleFunc.CreateDDataUpdateReq()
    request[setter](request, id, value)
    list[#list + 1] = request
  end
  for id, value in pairs(entry) do
    if type(value) == "boolean" then add("SetChangeActiveReq", id, value)
    elseif type(value) ~= "table" then add("SetChangeContentReq", id, tostring(value))
    else
      -- The element may be hidden because the entry had no item before.
      add("SetChangeActiveReq", id, true)
      add("SetChangePropReq", id, value)
    end
  end
  return list
end

-- Notification ids: the first two forward touches to text elements, and the third reports a tapped link.
local text_pressed, text_released, link_tapped = 68, 69, 70

-- Makes a list or queue scroll by dragging, on the same touch level as its cells.
local function enable_drag_scroll(self, id, view)
  local bus = NotificationManager.Instance
  local function press(_, position)
    bus:PostMessage(text_pressed, { position })
    view:StartMoveContent(position)
  end
  local function release(_, position)
    -- 0 is the sorting order of the cells, whose panel descriptions don't set one.
    bus:PostMessage(text_released, { position, 0 })
    view:EndMoveContent(position)
  end
  local function move(_, position) view:MoveContent(position) end
  self.panel:RegistButtonTrigger(id, touch_level(self.depth), press, move, release)
end

-- Calls `callback` with the target of each tapped link, such as 42 for [014#-1#Shop#42].
function screen.on_link(callback)
  NotificationManager.Instance:AddMessage(link_tapped, function(_, link) callback(link._Arg) end)
end

-- Sets up a scrolling list whose entries all use the same cell panel. `on_cell_tap(index)` is optional.
-- Returns a function that replaces the entries.
function screen:list(id, cell, on_cell_tap)
  local view, count = self:element("DynamicList", id), 0
  view:SetDynamicStyle(cell, touch_level(self.depth))
  view:InitDynamicContent(function(index) if on_cell_tap then on_cell_tap(index + 1) end end)
  enable_drag_scroll(self, id, view)
  return function(entries, from_start)
    if from_start or #entries < count then
      view:ClearData(from_start == true)
      count = 0
    end
    for i, entry in ipairs(entries) do
      if i <= count then view:ChangeDynamicContent(i - 1, update_requests(entry))
      else view:AddDynamicContent(update_requests(entry)) end
    end
    count = #entries
  end
end

function screen:scroll_to_end(id) self:element("DynamicList", id):SetPosToButtom() end

-- Sets up a queue: a list with several cell types that follows its newest entry.
-- Returns a function that appends an entry, and one that changes the entry at an index. Cell types and indices start at 1.
function screen:queue(id, on_cell_tap)
  local view = self:element("DQueue", id)
  view:InitDynamicContent(touch_level(self.depth), function(index) on_cell_tap(index + 1) end)
  enable_drag_scroll(self, id, view)
  local function append(cell_type, entry)
    local was_at_bottom = view:IsOnBottom()
    view:EnqueueData(cell_type - 1, update_requests(entry))
    if was_at_bottom then view:SetLastestToBottom(false) end
  end
  return append, function(index, entry) view:ChangeContent(index - 1, update_requests(entry)) end
end

return screen
