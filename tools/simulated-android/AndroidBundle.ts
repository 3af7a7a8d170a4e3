import { readFileSync } from 'node:fs';
import { Script } from 'node:vm';
import { findScript } from '../lib/compileBytecode';

export const SCRIPT_NAME = 'index.android.js';

/** `files` are the sources of the modules, from the project's root, by the module's id. */
export type AndroidBundle = { script: Script; files: ReadonlyMap<number, string> };

export function readAndroidBundle(folder: string): AndroidBundle {
  const path = findScript(folder);
  const code = readFileSync(path, 'utf8');
  const { sources }: { sources: string[] } = JSON.parse(readFileSync(`${path}.map`, 'utf8'));
  const ids = [...code.matchAll(/case (\d+):\n__d\(/g)].map(([, id]) => Number(id));
  // The sources begin with the scripts that run before any module.
  const files = sources.slice(-ids.length).map((source, index) => [ids[index]!, toFile(source)] as const);
  return { script: new Script(code, { filename: SCRIPT_NAME }), files: new Map(files) };
}

// Modules that Expo generates have no file, and names that begin with a zero byte.
function toFile(source: string): string {
  return source.replace(/^[./]+/, '').replace(/^\0/, 'node_modules/expo/');
}
