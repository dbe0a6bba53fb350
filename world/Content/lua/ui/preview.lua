-- Shows a 3D figure in a raw image element ("type": "rawimage_1"). The figure is destroyed when the element is hidden or closed.
--
--   preview.show(self, "figure", { entity = 1, cloth = 4002, weapon = 1004, angle = 20 })

local preview = {}

-- The animations that the framework can play in a preview. It replays those that don't loop.
preview.poses = { stand = 0, run = 1, flourish = 2, greet = 3, rest = 4, ride = 8, strike = 9 }

local looping = { stand = true, run = true, rest = true, ride = true }

-- The kind of raw image that dresses an entity in the models of items. RawImageProps.cs decodes the values.
local dressed_entity, value_count = 5, 27

-- Only `entity` is required:
--   head, cloth, weapon      ids of items.lua
--   wing, mount              rows of the tables 20 and 14
--   shimmer, ornament, medal, footprints
--   pose                     a key of preview.poses
--   angle                    degrees; 0 faces the viewer, and more turns the figure to the viewer's left
--   close_up                 takes the entity's near camera
--   back, up, fov            move the camera by whole metres, and replace its field of view
function preview.show(screen, id, figure)
  local size, pose = screen:element("RawImage", id):GetSize(), figure.pose or "stand"
  local values = {
    [0] = size.x, size.y, dressed_entity, (figure.angle or 0) * 100, figure.close_up and 0 or 1, figure.entity,
    [6] = figure.head, [7] = figure.cloth, [8] = figure.weapon, [10] = figure.wing, [12] = figure.ornament,
    [15] = figure.footprints, [16] = preview.poses[pose], [17] = looping[pose] and 1, [18] = figure.mount,
    [19] = figure.back, [20] = figure.fov, [21] = figure.up, [23] = figure.medal, [26] = figure.shimmer,
  }
  local props = {}
  for i = 1, value_count do props[i] = math.floor((values[i - 1] or 0) + 0.5) end
  screen.panel:SetRawImageProp(id, props)
end

return preview
