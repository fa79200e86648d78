/**
 * Chinese notices for a rejected image and a locked editor; `{count}`, `{max}` and `{date}` must
 * stay.
 */
export const imageModeration = {
  'imageModeration.rejectedTitle': '图片未通过',
  'imageModeration.blockedTitle': '编辑器暂时锁定',
  'imageModeration.unavailable': '图片安全审核暂时不可用，请稍后再试。',
  'imageModeration.strikes': '有效警告 {count} / {max}',
  'imageModeration.blocked': '关卡编辑器已锁定至 {date}。安全警告会在三个月后自动失效。',
  'imageModeration.ok': '知道了',
} as const;
