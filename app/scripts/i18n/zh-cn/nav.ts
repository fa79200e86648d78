/**
 * Chinese navigation labels; the ESC cap in `nav.esc` gives way to the current back key.
 */
export const nav = {
  'nav.back': '← 返回',
  'nav.esc':
    '按 <span class="keyboard-hint"><span class="keycap">ESC</span></span><span class="gamepad-hint"><span class="keycap">B</span></span> 返回',
  'nav.myWorlds': '← 我的世界',
  'nav.previous': '上一页',
  'nav.next': '下一页',
} as const;
