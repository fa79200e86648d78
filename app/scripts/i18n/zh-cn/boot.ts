/**
 * Chinese progress lines for loading, the steps of an update and preparing the game.
 */
export const boot = {
  'boot.loading': '加载中',
  'boot.updating': '正在更新游戏',
  'boot.checkingUpdate': '正在检查更新',
  'boot.downloadingUpdate': '正在下载更新',
  'boot.installingUpdate': '正在安装更新',
  'boot.preloading': '正在准备游戏',
  'boot.refreshing': '正在更新游戏数据',
} as const;
