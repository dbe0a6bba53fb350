-- A JSON parser. Null members are omitted.

local json = {}

local escapes = { b = "\b", f = "\f", n = "\n", r = "\r", t = "\t" }

local read_value

local function skip_whitespace(text, pos) return text:find("[^ \t\r\n]", pos) or #text + 1 end

local function fail(pos) error("no JSON at character " .. pos, 0) end

local function read_string(text, pos)
  local parts, from = {}, pos + 1
  while true do
    local stop = text:find('["\\]', from) or fail(pos)
    parts[#parts + 1] = text:sub(from, stop - 1)
    if text:byte(stop) == 34 then return table.concat(parts), stop + 1 end
    local escape = text:sub(stop + 1, stop + 1)
    from = stop + 2
    if escape == "u" then
      local code = tonumber(text:sub(from, from + 3), 16) or fail(from)
      from = from + 4
      -- Code points above U+FFFF are encoded as a surrogate pair.
      local low = code >= 0xD800 and code < 0xDC00 and tonumber(text:match("^\\u(%x%x%x%x)", from) or "", 16)
      if low then code, from = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00), from + 6 end
      escape = utf8.char(code)
    end
    parts[#parts + 1] = escapes[escape] or escape
  end
end

-- Reads an array or an object, starting after its opening bracket.
local function read_members(text, pos, close)
  local members, is_array = {}, close == "]"
  pos = skip_whitespace(text, pos)
  if text:sub(pos, pos) == close then return members, pos + 1 end
  while true do
    local name = #members + 1
    if not is_array then
      name, pos = read_value(text, pos)
      pos = skip_whitespace(text, pos)
      if text:sub(pos, pos) ~= ":" then fail(pos) end
      pos = pos + 1
    end
    members[name], pos = read_value(text, pos)
    pos = skip_whitespace(text, pos)
    local separator = text:sub(pos, pos)
    if separator == close then return members, pos + 1 end
    if separator ~= "," then fail(pos) end
    pos = pos + 1
  end
end

local literals = { ["true"] = true, ["false"] = false }

function read_value(text, pos)
  pos = skip_whitespace(text, pos)
  local first = text:sub(pos, pos)
  if first == '"' then return read_string(text, pos) end
  if first == "{" then return read_members(text, pos + 1, "}") end
  if first == "[" then return read_members(text, pos + 1, "]") end
  local word = text:match("^%a+", pos)
  if word == "null" or literals[word] ~= nil then return literals[word], pos + #word end
  local number = text:match("^-?%d[%d.eE+-]*", pos) or fail(pos)
  return tonumber(number) or fail(pos), pos + #number
end

function json.read(text) return (read_value(text, 1)) end

return json
