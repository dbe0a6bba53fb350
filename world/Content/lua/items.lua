-- Display data for items, by server item id. `name` and `about` are text keys.
return {
  [1001] = { name = "item.sword", quality = 5, sprite = "rtex_item/sword", about = "item.sword_about" },
  [1002] = { name = "item.bow", quality = 4, sprite = "rtex_item/bow", about = "item.bow_about" },
  [1003] = { name = "item.jade", quality = 6, sprite = "rtex_item/jade", about = "item.jade_about" },
  [2001] = { name = "item.pills", quality = 2, sprite = "rtex_item/pills", about = "item.pills_about" },
  [2002] = { name = "item.tea", quality = 1, sprite = "rtex_item/tea", about = "item.tea_about" },
  [2003] = { name = "item.peach", quality = 3, sprite = "rtex_item/peach", about = "item.peach_about" },
  [3001] = { name = "item.chest", quality = 3, sprite = "rtex_item/chest", about = "item.chest_about" },
  [3002] = { name = "item.scroll", quality = 2, sprite = "rtex_item/scroll", about = "item.scroll_about" },
}
