import type { ModuleRun } from './PlayedPhone';

/** `importers` leads from the module that asked for `file` some steps back towards the app's entry. */
export type Stranger = { name: string; file: string; modules: number; importers: string[] };

const LIBRARY = /^(?:.*\/)?node_modules\/((?:@[^/]+\/)?[^/]+)/;
const ROOM = /^(packages\/[^/]+|app\/(components\/UI|screens|core|platform)\/[^/]+|app\/[^/]+)/;
/** They only name what a room has. What they make run is judged by itself. */
const SIGNPOST = /^app\/(components\/UI|screens)\/[^/]+\/(index|routes|testIds)\.tsx?$/;

/**
 * The rooms and libraries that have run although no line allows it. A line is the name of a library, or the path of a
 * room, of a folder in it or of one file.
 */
export function findStrangers(modulesRun: ModuleRun[], allowed: string[]): Stranger[] {
  const strangers = new Map<string, Stranger>();
  for (const run of modulesRun) {
    const { file } = run;
    const library = LIBRARY.exec(file)?.[1];
    if (SIGNPOST.test(file) || allowed.some((line) => `${library ?? file}/`.startsWith(`${line}/`))) continue;
    const name = library ?? ROOM.exec(file)?.[0] ?? file;
    const stranger = strangers.get(name) ?? { name, file, modules: 0, importers: importersOf(run) };
    stranger.modules++;
    strangers.set(name, stranger);
  }
  return [...strangers.values()];
}

function importersOf({ by }: ModuleRun, most = 8): string[] {
  return by && most > 0 ? [by.file, ...importersOf(by, most - 1)] : [];
}
