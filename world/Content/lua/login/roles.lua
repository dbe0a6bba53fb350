-- Choosing, creating and deleting the account's roles (characters). The terrace shows their figures.

local careers = require("config/careers")
local language = require("core/language")
local plain = require("core/plain")
local server = require("core/server")
local tr = require("core/tr")
local terrace = require("login/terrace")
local confirm = require("ui/confirm")
local double_click = require("ui/double_click")
local screen = require("ui/screen")

local roles = {}

local max_roles = 4

-- The error code for a role that doesn't exist.
local no_role = 15

-- The account's roles, the id of the selected one, and the current screen.
local list, selected_id, page = {}, nil, nil

-- Sends the last request again. Set until its response arrives, since a lost connection may swallow either.
local repeat_request

local function show_notice(text)
  if screen.is_open(page) then page:set_text("notice", text) end
end

-- Returns true if the error code means success; otherwise shows the error to the player.
local function check_result(code)
  show_notice(code == 0 and "" or server.describe_error(code))
  return code == 0
end

local function request(name, message)
  repeat_request = function() server.send(name, message) end
  repeat_request()
end

function roles.request_list() request("RoleListReq") end

local open_selection

local function open_creation()
  local career, is_double_click = 1, double_click()
  terrace.show_career(career)
  page = screen.replace_all("create_view", function(self)
    self:block_taps("backdrop")
    local function refresh()
      self:select_button("career", career, #careers)
      self:set_text("about", tr(careers[career].about))
    end
    for i, entry in ipairs(careers) do
      self:set_text("sign_" .. i, tr(entry.glyph))
      self:set_text("career_" .. i, tr(entry.name))
      self:on_tap("career_" .. i, function()
        career = i
        terrace.show_career(career)
        refresh()
      end)
    end
    refresh()
    self:set_text("nick", "")
    self:set_text("notice", "")
    self:on_tap("dice", function()
      server.send("CreateNickReq", { roleType = career, sex = careers[career].sex, languageType = language.id() })
    end)
    local function create()
      local nick = self:get_input("nick")
      if nick == "" then return show_notice(tr("error.no_name")) end
      if is_double_click(nick) then return end
      request("CreateRoleReq", { nick = nick, roleType = career, sex = careers[career].sex })
    end
    self:on_tap("create", create)
    self:on_enter("nick", create)
    -- A notice is about the name that was refused, and goes when the name changes.
    local on_name = screen.on_change(function() show_notice("") end)
    self:each_frame(function() on_name(self:get_input("nick")) end)
    self:on_tap("back", function() if #list > 0 then open_selection() else StaticModuleFunc.ReEnterLoginScene() end end)
  end)
end

local function confirm_delete(role)
  confirm(tr("role.delete_title"), tr("role.delete_confirm", plain(role.nick)), function()
    request("DelRoleReq", { roleId = role.id })
  end)
end

local function selected_index()
  for i, role in ipairs(list) do
    if role.id == selected_id then return i end
  end
  return 1
end

local function describe_selected(self)
  local role = list[selected_index()]
  self:select_button("slot", selected_index(), max_roles)
  self:set_text("nick", plain(role.nick))
  self:set_text("about", tr("role.level", role.level) .. " · " .. tr(careers.of(role.career).name))
end

-- The slot after the last role creates a new one.
local function setup_slot(self, i)
  local role = list[i]
  self:set_visible("slot_" .. i, i <= #list + 1)
  self:set_visible("seal_" .. i, role ~= nil)
  self:set_visible("free_" .. i, role == nil)
  self:set_text("slot_" .. i, role and tr("role.level", role.level) or tr("role.new"))
  if not role then return self:on_tap("slot_" .. i, open_creation) end
  self:set_text("sign_" .. i, tr(careers.of(role.career).glyph))
  self:on_tap("slot_" .. i, function()
    selected_id = role.id
    terrace.show_role(i)
    describe_selected(self)
  end)
end

local function enter(role_id) request("SelectRoleReq", { id = role_id, language = language.id() }) end

function open_selection()
  terrace.show_role(selected_index())
  page = screen.replace_all("role_view", function(self)
    self:block_taps("backdrop")
    for i = 1, max_roles do setup_slot(self, i) end
    describe_selected(self)
    self:set_text("notice", "")
    self:on_tap("delete", function() confirm_delete(list[selected_index()]) end)
    self:on_tap("enter", function()
      show_notice(tr("login.entering"))
      enter(list[selected_index()].id)
    end)
    self:on_tap("back", StaticModuleFunc.ReEnterLoginScene)
  end)
end

-- Takes the role list of a response that the login stage has seen too: AuthRsp or RoleListRsp.
function roles.open(role_list)
  list = role_list
  if #list > 0 then open_selection() else open_creation() end
end

function roles.register_handlers()
  repeat_request = nil
  local function on(name, callback)
    server.on_login(name, function(response)
      repeat_request = nil
      callback(response)
    end)
  end
  server.on_login("ReconnectRsp", function(response)
    if response.errCode ~= 0 then return end
    -- With an id, the role is in the world: the response to its entry was lost, or the request to leave.
    if response.playerId ~= 0 then enter(response.playerId)
    elseif repeat_request then repeat_request() end
  end)
  on("RoleListRsp", function(response) if check_result(response.errCode) then roles.open(response.rolelist) end end)
  on("CreateNickRsp", function(response)
    if screen.is_open(page) and page.name == "create_view" then page:set_text("nick", response.nick) end
  end)
  on("CreateRoleRsp", function(response)
    -- A repeated request is refused if the first one has created the role.
    local is_created = #response.rolelist > #list
    if not is_created and not check_result(response.errCode) then return end
    selected_id = (response.rolelist[#response.rolelist] or {}).id
    -- The stage ignores this response, and would have no figure for the new role.
    roles.request_list()
  end)
  on("DelRoleRsp", function(response)
    if response.retcode ~= no_role and not check_result(response.retcode) then return end
    terrace.forget_roles(#list)
    roles.request_list()
  end)
  on("SelectRoleRsp", function(response) check_result(response.errCode) end)
end

return roles
