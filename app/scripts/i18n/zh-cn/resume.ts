/**
 * Offers in Chinese to continue a saved game or start anew, and tells when a save can't be read
 * but has been kept apart.
 */
export const resume = {
  'resume.campaignTitle': '游玩战役',
  'resume.survivalTitle': '游玩生存模式',
  'resume.campaignName': '战役',
  'resume.survivalName': '生存',
  'resume.savedGame': '已保存的游戏',
  'resume.question': '你有一局未完成的游戏。要从上次的进度继续，还是重新开始？',
  'resume.unreadable': '无法读取你保存的游戏。存档已单独保留，你可以开始新的一局。',
  'resume.new': '新游戏',
  'resume.continue': '继续',
  'resume.preview': '存档预览',
  'resume.points': '分',
  'resume.close': '返回',
} as const;
