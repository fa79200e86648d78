/**
 * What signing in says in Chinese: buttons, the dialog, and messages for success and failure.
 */
export const auth = {
  'auth.loginComplete': '登录成功，可以返回游戏了。',
  'auth.signIn': '登录',
  'auth.signOut': '退出登录',
  'auth.googleDesktop': '使用 Google 继续',
  'auth.modalTitle': '登录',
  'auth.modalSubtitle': '使用 Google 账号登录，即可保存关卡并使用联网功能。',
  'auth.directError': '登录失败。请检查网络连接后重试。',
  'auth.cancel': '取消',
} as const;
