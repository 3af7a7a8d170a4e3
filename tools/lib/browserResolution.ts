/*
 * Tells a module resolver other than Metro which file endings to try and which import names to
 * replace. The root comes from this file's own place and ends with a slash, so the paths hold in
 * any working directory.
 */
import { fileURLToPath } from 'node:url';

// How the browser forms of the app find their modules, outside the app's own bundler.
const root = fileURLToPath(new URL('../..', import.meta.url));
/**
 * For a resolver that tries these in turn, a browser form must come before the plain file.
 */
export const extensions = ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.jsx', '.json'];
/**
 * The closing `$` keeps `react-native` from catching `react-native-svg`.
 */
export const alias = [
  { find: /^~\//, replacement: `${root}app/` },
  { find: /^@nembra\/([^/]+)$/, replacement: `${root}packages/$1/src/index.ts` },
  { find: /^local-world$/, replacement: `${root}local/index.ts` },
  { find: /^local-world\/addresses$/, replacement: `${root}local/addresses.ts` },
  { find: /^local-world\/control$/, replacement: `${root}local/controlWorld.ts` },
  { find: /^local-world\/dapps$/, replacement: `${root}local/remote-dapps/channels/index.ts` },
  { find: /^local-world\/links$/, replacement: `${root}local/links.ts` },
  { find: /^local-world\/wallets$/, replacement: `${root}local/wallets/index.ts` },
  { find: /^react-native\/Libraries\/.*$/, replacement: `${root}tools/test/react-native-internals.ts` },
  { find: /^react-native$/, replacement: 'react-native-web' },
];
