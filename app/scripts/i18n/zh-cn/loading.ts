/**
 * Chinese loading steps, and the message for a browser that can't draw 3D.
 */
export const loading = {
  'loading.editor': '正在加载编辑器',
  'loading.level': '正在准备关卡',
  'loading.assets': '正在准备资源',
  'loading.board': '正在构建棋盘',
  'loading.ready': '准备就绪',
  'loading.noGraphics':
    '此浏览器无法绘制 3D 画面，因此关卡无法开始。请开启硬件加速（WebGL），或换用其他浏览器。',
} as const;
