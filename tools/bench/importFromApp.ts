/*
 * Loads a module through Vite's module runner, with the app's aliases and the development flag
 * off. Phone files go to a fake file system, and React Native and navigation to a module without
 * drawing.
 */
import { runnerImport } from 'vite';
import { alias, extensions } from '../lib/browserResolution';

/** Loads a module that imports the app's code, as a release would have it. */
export async function importFromApp<Module>(path: string): Promise<Module> {
  const fileSystem = 'app/platform/file-storage/fakeFileSystem.ts';
  const phoneFiles = [
    { find: /^~\/platform\/file-storage$/, replacement: `${process.cwd()}/app/platform/file-storage/index.ts` },
    { find: /^expo-file-system\/legacy$/, replacement: `${process.cwd()}/${fileSystem}` },
  ];
  const drawing = {
    find: /^(react-native|@react-navigation\/.*)$/,
    replacement: `${process.cwd()}/tools/bench/noDrawing.ts`,
  };
  // The replacements stand before the shared aliases because the first match wins.
  const { module } = await runnerImport<Module>(path, {
    configFile: false,
    mode: 'production',
    define: { __DEV__: 'false' },
    resolve: { alias: [...phoneFiles, drawing, ...alias], extensions },
  });
  return module;
}
