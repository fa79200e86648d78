import type { CSSOptions, Plugin } from 'vite';

const RELATIVE = /url\(\s*(['"]?)(?:\.\.\/)+assets\//g;
// Passes for an address elsewhere, which the bundler leaves alone.
const ASIDE = 'picture://';

// Runs on the whole sheet, once those that it imports stand in it.
const setPicturesAside: Extract<CSSOptions['postcss'], object>['plugins'] = [
  {
    postcssPlugin: 'quorravel:pictures-aside',
    Declaration(declaration) {
      const value = declaration.value.replace(RELATIVE, `url($1${ASIDE}`);
      if (value !== declaration.value) declaration.value = value;
    },
  },
];

/**
 * Keeps the game's pictures out of the bundle: there are thousands, they are drawn after it is built, and the
 * game asks for them by address.
 */
export function pictures(): Plugin[] {
  return [
    {
      name: 'quorravel:pictures-aside',
      apply: 'build',
      config: () => ({ css: { postcss: { plugins: setPicturesAside } } }),
    },
    {
      name: 'quorravel:pictures',
      enforce: 'post',
      generateBundle(_, bundle) {
        for (const file of Object.values(bundle)) {
          if (file.type === 'asset' && file.fileName.endsWith('.css')) {
            file.source = String(file.source).replaceAll(ASIDE, '../assets/');
          }
        }
      },
    },
  ];
}
