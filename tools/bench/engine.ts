import { runnerImport } from 'vite';
import { alias, extensions } from '../lib/browserResolution';
import type { Measure } from './measure';

/** How long the running wallet takes for a change and for its start. */
export async function measureEngine(): Promise<Measure[]> {
  const fileSystem = 'app/platform/file-storage/fakeFileSystem.ts';
  const phoneFiles = [
    { find: /^~\/platform\/file-storage$/, replacement: `${process.cwd()}/app/platform/file-storage/index.ts` },
    { find: /^expo-file-system(\/legacy)?$/, replacement: `${process.cwd()}/${fileSystem}` },
  ];
  const { module } = await runnerImport<typeof import('./insideEngine')>('./tools/bench/insideEngine.ts', {
    configFile: false,
    mode: 'production',
    define: { __DEV__: 'false' },
    resolve: { alias: [...phoneFiles, ...alias], extensions },
  });
  return module.measure();
}
