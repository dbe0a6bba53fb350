-- Runs once in each new state, before any script: removes the functions that escape the sandbox and installs replacements.
local load_script, print_line, resume_guarded, close_guarded = ...
local load, setmetatable, pcall, error, type, rawget, select = load, setmetatable, pcall, error, type, rawget, select
local tostring, collect, create, status = tostring, collectgarbage, coroutine.create, coroutine.status
local getinfo, getlocal, huge = debug.getinfo, debug.getlocal, math.huge

io, debug, package, dofile, loadfile, string.dump = nil
os = { time = os.time, date = os.date, clock = os.clock }

function collectgarbage(what)
  return what == "count" and collect("count") or 0
end

local loaded = {}
local require

-- Raises an error if the script is already being loaded further up the stack. A table of such scripts would have to be cleaned up
-- after errors, and that would hide where a script exceeded its time limit.
local function refuse_circle(name)
  local chain = tostring(name)
  for level = 3, huge do
    local caller = getinfo(level, "f")
    if not caller then return end
    if caller.func == require then
      local _, outer = getlocal(level, 1)
      chain = outer .. " > " .. chain
      if outer == name then error("scripts require each other: " .. chain, 3) end
    end
  end
end

-- Runs the named script once and caches its return value.
function require(name)
  local value = loaded[name]
  if value == nil then
    refuse_circle(name)
    value = load_script(name)(name)
    if value == nil then value = true end
    loaded[name] = value
  end
  return value
end

_G.require = require

-- Only source text is accepted: crafted bytecode could escape the sandbox.
function _G.load(chunk, name, _, ...)
  return load(chunk, name, "t", ...)
end

function print(...)
  local texts = {}
  for i = 1, select("#", ...) do texts[i] = tostring((select(i, ...))) end
  print_line(table.concat(texts, "\t"))
end

-- __gc is forbidden because finalizers could run in the middle of a call from C#.
function _G.setmetatable(value, meta)
  if type(meta) == "table" and rawget(meta, "__gc") ~= nil then error("scripts have no __gc", 2) end
  return setmetatable(value, meta)
end

local function finish(handler, ok, ...)
  if ok then return true, ... end
  return false, handler(...)
end

-- The standard xpcall runs the handler before unwinding, when the stack may be full or the time limit exceeded.
function xpcall(call, handler, ...)
  return finish(handler, pcall(call, ...))
end

coroutine.resume, coroutine.close = resume_guarded, close_guarded

local function results(thread, ok, ...)
  if ok then return ... end
  error((...), 0)
end

function coroutine.wrap(call)
  local thread = create(call)
  return function(...) return results(thread, resume_guarded(thread, ...)) end
end

-- The time limit can't interrupt a loop inside a library function. The replacements below cover the loops whose length a script
-- can choose freely and that the memory limit doesn't end.
local rep, insert, remove, move = string.rep, table.insert, table.remove, table.move
local tointeger, max_integer = math.tointeger, math.maxinteger

function string.rep(text, count, separator)
  if text == "" and (separator == nil or separator == "") and tointeger(count) then return "" end
  return rep(text, count, separator)
end

local function integer(value)
  return tointeger(value) or error("number has no integer representation", 3)
end

local MOVE_STEP = 1024

-- Moves the range in steps, between which the time limit applies.
local function move_in_steps(source, first, last, to, target)
  first, last, to = integer(first), integer(last), integer(to)
  if last < first then return move(source, first, last, to, target) end
  local span = last - first
  if span < 0 or span == max_integer or to > max_integer - span then error("too many elements to move", 2) end
  local from, limit, step = 0, span, MOVE_STEP
  -- An overlapping move to higher indices must start at the end.
  if to > first and to <= last then from, limit, step = span - span % MOVE_STEP, 0, -MOVE_STEP end
  for offset = from, limit, step do
    local stop = span - offset < MOVE_STEP and last or first + offset + MOVE_STEP - 1
    move(source, first + offset, stop, to + offset, target)
  end
  return target or source
end

table.move = move_in_steps

-- These two shift up to #list elements, and __len or a sparse table can make that any number.
function table.insert(list, ...)
  if select("#", ...) ~= 2 then return insert(list, ...) end
  local position, value = ...
  local size = #list
  position = integer(position)
  if position < 1 or position - 1 > size then error("position out of bounds", 2) end
  move_in_steps(list, position, size, position + 1)
  list[position] = value
end

function table.remove(list, position)
  if position == nil then return remove(list) end
  local size = #list
  position = integer(position)
  if position ~= size and (position < 1 or position - 1 > size) then error("position out of bounds", 2) end
  local value = list[position]
  if position < size then
    move_in_steps(list, position + 1, size, position)
    position = size
  end
  list[position] = nil
  return value
end
