-- Display data for items, by server item id.
return {
  [1001] = { name = "青锋剑", quality = 5, sprite = "rtex_item/sword", about = "剑身如秋水，出鞘有清音。" },
  [1002] = { name = "落日弓", quality = 4, sprite = "rtex_item/bow", about = "弓背用古木制成，弦响而鸟惊。" },
  [1003] = { name = "同心佩", quality = 6, sprite = "rtex_item/jade", about = "两条鱼首尾相接的玉佩。" },
  [2001] = { name = "回春丹", quality = 2, sprite = "rtex_item/pills", about = "服下后伤口很快愈合。" },
  [2002] = { name = "云雾茶", quality = 1, sprite = "rtex_item/tea", about = "山中清晨采下的新茶。" },
  [2003] = { name = "蟠桃", quality = 3, sprite = "rtex_item/peach", about = "据说三千年才结一次果。" },
  [3001] = { name = "檀木匣", quality = 3, sprite = "rtex_item/chest", about = "打开后可以得到铜钱。" },
  [3002] = { name = "残卷", quality = 2, sprite = "rtex_item/scroll", about = "字迹模糊，也许有人能读懂。" },
}
