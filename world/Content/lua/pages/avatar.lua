-- The player's own portrait from an image file. The choice is stored for each role on this machine; other players don't see it.

local careers = require("config/careers")
local host = require("core/host")
local server = require("core/server")
local tip = require("ui/tip")

local avatar = {}

local sprite_name = "avatar"

-- `sprite` is nil while the career's portrait is shown. Only the latest `request` for a photo counts.
local role, sprite
local request, is_picking = 0, false

-- The open screens that show the portrait.
local views = {}

local function refresh()
  for view in pairs(views) do
    if view:is_open() then
      if sprite then view.panel:SetImageSprite("photo", sprite) end
      view:set_visible("photo", sprite ~= nil)
    else
      views[view] = nil
    end
  end
end

local function store(path) StaticModuleFunc.SetPlayerPrefs("avatar_" .. role.nick, path) end

local function set_photo(jpeg)
  if sprite then StaticModuleFunc.RemoveBytesTexture(sprite_name) end
  sprite, request = jpeg and StaticModuleFunc.GetSpriteFromBytes(jpeg, 1, 1, sprite_name), request + 1
  refresh()
end

-- The framework logs a broken file and doesn't call back, so the portrait stays as it is.
local function load_photo(path)
  request = request + 1
  StaticModuleFunc.GetPhonePhoto(path, request, function(sign, jpeg)
    if sign ~= request then return end
    store(path)
    set_photo(jpeg)
  end)
end

-- Fills a screen's images "portrait", with the career's portrait, and "photo", which covers it.
function avatar.show(view)
  view:set_image("portrait", careers.of(role.roleType).portrait)
  views[view] = true
  refresh()
end

function avatar.pick()
  is_picking = true
  StaticModuleFunc.OpenPhoneGallery()
end

function avatar.reset()
  store("")
  set_photo(nil)
end

function avatar.register_handlers()
  is_picking = false
  server.on("RoleInitRsp", function(response)
    role = response
    set_photo(nil)
    load_photo(StaticModuleFunc.GetPlayerPrefs("avatar_" .. role.nick))
  end)
  host.on("OPEN_GALLERY_CALLBACK", function(path)
    if is_picking then load_photo(path) end
    is_picking = false
  end)
  host.on("OPEN_GALLERY_FAILED", function(reason)
    if is_picking then tip("avatar." .. reason) end
    is_picking = false
  end)
end

return avatar
