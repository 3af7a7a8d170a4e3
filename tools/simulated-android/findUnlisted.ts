import type { ModuleRun } from './SimulatedAndroid';

/** `importers` leads from the module that asked for `file` some steps back towards the app's entry. */
export type Unlisted = { name: string; file: string; modules: number; importers: string[] };

const LIBRARY = /^(?:.*\/)?node_modules\/((?:@[^/]+\/)?[^/]+)/;
const FOLDER = /^(packages\/[^/]+|app\/(components\/UI|screens|core|platform)\/[^/]+|app\/[^/]+)/;
/** These files only name what a folder has. The modules that they load are checked by themselves. */
const SIGNPOST = /^app\/(components\/UI|screens)\/[^/]+\/(index|routes|testIds)\.tsx?$/;

/**
 * The folders and libraries that have run although the list doesn't allow it. It holds names of libraries, and paths of
 * folders and files.
 */
export function findUnlisted(modulesRun: ModuleRun[], allowed: string[]): Unlisted[] {
  const unlisted = new Map<string, Unlisted>();
  for (const run of modulesRun) {
    const { file } = run;
    const library = LIBRARY.exec(file)?.[1];
    if (SIGNPOST.test(file) || allowed.some((line) => `${library ?? file}/`.startsWith(`${line}/`))) continue;
    const name = library ?? FOLDER.exec(file)?.[0] ?? file;
    const entry = unlisted.get(name) ?? { name, file, modules: 0, importers: importersOf(run) };
    entry.modules++;
    unlisted.set(name, entry);
  }
  return [...unlisted.values()];
}

function importersOf({ by }: ModuleRun, most = 8): string[] {
  return by && most > 0 ? [by.file, ...importersOf(by, most - 1)] : [];
}
