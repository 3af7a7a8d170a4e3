import { transformAsync } from '@babel/core';
import type { Plugin } from 'vite';

const usesWorklets = /react-native-(reanimated|worklets|gesture-handler)|['"]worklet['"]/;

/** Marks animation functions as the phone's build does; without it Reanimated refuses hooks without a dependency list. */
export function worklets(): Plugin {
  return {
    name: 'worklets',
    enforce: 'pre',
    async transform(code, id) {
      const file = id.split('?')[0] ?? id;
      if (file.includes('/node_modules/') || !/\.tsx?$/.test(file) || !usesWorklets.test(code)) return undefined;
      const result = await transformAsync(code, {
        filename: file,
        babelrc: false,
        configFile: false,
        sourceMaps: true,
        parserOpts: { plugins: file.endsWith('x') ? ['typescript', 'jsx'] : ['typescript'] },
        plugins: ['react-native-worklets/plugin'],
      });
      return result?.code ? { code: result.code, map: result.map } : undefined;
    },
  };
}
