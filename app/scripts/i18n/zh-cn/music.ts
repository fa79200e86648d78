/**
 * Names the music choices in Chinese, with entries for random and for silence.
 */
export const music = {
  'music.random': '随机',
  'music.silence': '静音',
  'music.forest': '森林',
  'music.desert': '沙漠',
  'music.ocean': '海洋',
  'music.ice': '冰封',
  'music.volcano': '火山',
  'music.ruins': '遗迹',
  'music.machine': '机械',
  'music.cosmic': '宇宙',
  'music.hero': '热血动漫',
} as const;
