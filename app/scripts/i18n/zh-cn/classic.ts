/**
 * Classic mode in Chinese: its controls, its error messages and its lore. `classic.loreBody` must
 * keep six paragraphs parted by blank lines, with `[disquette]` untranslated as the fifth, because
 * the tables test checks the count and the place of that marker.
 */
export const classic = {
  'classic.exit': '返回菜单',
  'classic.reset': '重新开始',
  'classic.sound': '经典音效',
  'classic.soundOn': '开启声音',
  'classic.soundOff': '静音',
  'classic.scanlinesOn': '开启扫描线',
  'classic.scanlinesOff': '关闭扫描线',
  'classic.info': 'Lore',
  'classic.loreClose': '返回经典模式',
  'classic.loreFloppy': '最初的那张软盘，在抽屉里躺了 30 多年。',
  'classic.loreBody':
    '30 多年前，两个朋友共用一台电脑，想做一款放学后能一起玩的游戏。他们没有工作室，没有预算，也没有计划，只有方格纸、彩色铅笔和一个问题：如果方块不用拼在一起，而是要找到彼此，会怎么样？\n\n这个问题变成了 Quorravel。它为 DOS 而写，一行一行，写过了许多个漫长的周末。每个图案都是一点一点画出来的，每个音效都是一声有抱负的蜂鸣，每 1 KB 都得在磁盘上赢得自己的位置。\n\n这款游戏从未进过商店。它从一双手传到另一双手，从一张软盘拷到另一张软盘，让一家又一家人熬夜熬到不好意思承认的时间。后来电脑变了，朋友们长大了，Quorravel 也安静了下来。\n\n许多年后，其中一张软盘在抽屉底下重见天日。谁也没想到，它居然还能读出来。你在经典模式里玩到的游戏，正是多亏了那张软盘。\n\n[disquette]\n\n其余的一切都由此生长。今天的 Quorravel 有了新的世界、新的方块和新的玩法，但它的心仍是那张软盘里的那一颗：两个相同的图案相遇，棋盘重新有了呼吸，还有那个声音在说，再来一局就好。',
  'classic.unavailable': '经典模式即将开放。',
  'classic.error': '无法启动经典模式。请返回菜单后重试。',
} as const;
