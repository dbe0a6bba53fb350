-- The player's language. The game picks it at start-up: the saved choice, else the device's language, else English.

local texts = require("text_data")

local language = {}

-- Ids of the table "multilanguageecont".
local chinese, english = 1, 3

local change_language_notification = 1140

function language.id() return MultiLanguageManager.Instance.curLanguage end

-- Returns a text in the current language, or nil. `key` is a name or an id.
function language.find(key)
  local text = texts[key]
  return text and (language.id() == chinese and text.zh or text.en)
end

-- True if `word` is the text in any language: other players may use another one.
function language.matches(key, word) return texts[key].zh == word or texts[key].en == word end

-- The name of the language that `switch` changes to, written in that language.
function language.other_name()
  local names = texts["language.own_name"]
  return language.id() == chinese and names.en or names.zh
end

-- Changes to the other language and saves the choice. Texts that scripts have set are lost, so reopen the screens.
function language.switch()
  local id = language.id() == chinese and english or chinese
  MultiLanguageManager.Instance:SetUsingLanguage(id)
  NotificationManager.Instance:PostMessage(change_language_notification, id)
end

return language
