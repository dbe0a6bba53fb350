-- Reads JSON. Members that are null are left out.

local json = {}

local escapes = { b = "\b", f = "\f", n = "\n", r = "\r", t = "\t" }

local read_value

local function skip(text, at) return text:find("[^ \t\r\n]", at) or #text + 1 end

local function fail(at) error("no JSON at character " .. at, 0) end

local function read_text(text, at)
  local parts, from = {}, at + 1
  while true do
    local stop = text:find('["\\]', from) or fail(at)
    parts[#parts + 1] = text:sub(from, stop - 1)
    if text:byte(stop) == 34 then return table.concat(parts), stop + 1 end
    local escape = text:sub(stop + 1, stop + 1)
    from = stop + 2
    if escape == "u" then
      local code = tonumber(text:sub(from, from + 3), 16) or fail(from)
      from = from + 4
      -- Characters beyond the first 65536 come as two.
      local low = code >= 0xD800 and code < 0xDC00 and tonumber(text:match("^\\u(%x%x%x%x)", from) or "", 16)
      if low then code, from = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00), from + 6 end
      escape = utf8.char(code)
    end
    parts[#parts + 1] = escapes[escape] or escape
  end
end

-- A list or an object, from behind its bracket.
local function read_members(text, at, close)
  local members, list = {}, close == "]"
  at = skip(text, at)
  if text:sub(at, at) == close then return members, at + 1 end
  while true do
    local name = #members + 1
    if not list then
      name, at = read_value(text, at)
      at = skip(text, at)
      if text:sub(at, at) ~= ":" then fail(at) end
      at = at + 1
    end
    members[name], at = read_value(text, at)
    at = skip(text, at)
    local mark = text:sub(at, at)
    if mark == close then return members, at + 1 end
    if mark ~= "," then fail(at) end
    at = at + 1
  end
end

local words = { ["true"] = true, ["false"] = false }

function read_value(text, at)
  at = skip(text, at)
  local first = text:sub(at, at)
  if first == '"' then return read_text(text, at) end
  if first == "{" then return read_members(text, at + 1, "}") end
  if first == "[" then return read_members(text, at + 1, "]") end
  local word = text:match("^%a+", at)
  if word == "null" or words[word] ~= nil then return words[word], at + #word end
  local number = text:match("^-?%d[%d.eE+-]*", at) or fail(at)
  return tonumber(number) or fail(at), at + #number
end

function json.read(text) return (read_value(text, 1)) end

return json
