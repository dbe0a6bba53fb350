-- Chat emoji: the text key of the word that the player types in brackets, the tag in the table "expressionpropecont",
-- and the sprite of the button that inserts the emoji.
return {
  { word = "emoji.smile", tag = "smile", sprite = "tex_emoji/smile" },
  { word = "emoji.laugh", tag = "laugh", sprite = "tex_emoji/laugh_1" },
  { word = "emoji.cry", tag = "cry", sprite = "tex_emoji/cry_1" },
  { word = "emoji.heart", tag = "heart", sprite = "tex_emoji/heart" },
  { word = "emoji.rose", tag = "rose", sprite = "tex_emoji/rose" },
}
