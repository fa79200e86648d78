export const loading = {
  'loading.editor': '正在加载编辑器',
  'loading.level': '正在准备关卡',
  'loading.assets': '正在准备资源',
  'loading.board': '正在构建棋盘',
  'loading.ready': '准备就绪',
} as const;
