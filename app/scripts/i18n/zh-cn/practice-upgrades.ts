/**
 * Chinese texts for choosing upgrades at the start; `{level}` stands inside title marks.
 */
export const practiceUpgrades = {
  'practiceUpgrades.title': '选择升级',
  'practiceUpgrades.play': '开始',
  'practiceUpgrades.practiceTarget': '练习《{level}》',
  'practiceUpgrades.testTarget': '测试《{level}》',
  'practiceUpgrades.help': '选择开局时要带上的升级卡。',
} as const;
