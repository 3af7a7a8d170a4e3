import { readFileSync } from 'node:fs';
import { Script } from 'node:vm';
import { findScript } from '../lib/compileBytecode';

/** `files` are the sources of the modules, from the project's root, in the order in which the script defines them. */
export type AndroidBundle = { script: Script; files: string[] };

export function readAndroidBundle(folder: string): AndroidBundle {
  const path = findScript(folder);
  const code = readFileSync(path, 'utf8');
  const { sources }: { sources: string[] } = JSON.parse(readFileSync(`${path}.map`, 'utf8'));
  // The sources begin with the scripts that run before any module.
  const files = sources.slice(-(code.match(/^__d\(/gm)?.length ?? 0)).map(toFile);
  return { script: new Script(code, { filename: 'index.android.js' }), files };
}

// What Expo makes up while it bundles has no file, but a name that begins with a zero.
function toFile(source: string): string {
  return source.replace(/^[./]+/, '').replace(/^\0/, 'node_modules/expo/');
}
