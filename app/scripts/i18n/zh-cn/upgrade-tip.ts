/**
 * Tells in Chinese that upgrade cards take effect by themselves.
 */
export const upgradeTip = {
  'upgradeTip.kicker': '小贴士',
  'upgradeTip.title': '升级卡',
  'upgradeTip.body': '升级卡会自动加入生效中的升级，带来临时或永久的效果。可以在暂停菜单中查看。',
} as const;
