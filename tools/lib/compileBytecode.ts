/*
 * Compiles an exported script to Hermes bytecode, written next to it with `.hbc` added to its
 * name.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { type Finished, run } from './processes';

/**
 * Any system not listed here gets the Linux compiler.
 */
const COMPILERS: Partial<Record<NodeJS.Platform, string>> = {
  darwin: 'osx-bin/hermesc',
  win32: 'win64-bin/hermesc.exe',
};

/** Compiles an exported Android script as a release does, into a file beside it. */
export async function compileBytecode(folder: string, exported: Finished): Promise<Finished> {
  const compiler = join('node_modules/hermes-compiler/hermesc', COMPILERS[process.platform] ?? 'linux64-bin/hermesc');
  const script = findScript(folder);
  const args = ['-emit-binary', '-O', '-w', '-output-source-map', '-out', `${script}.hbc`, script];
  const compiled = await run(compiler, args);
  // The exit code is the compiler's alone, so the caller must check the export's first. An export
  // of 40 seconds and a compilation of 5 give 45.
  return { ...compiled, output: exported.output + compiled.output, seconds: exported.seconds + compiled.seconds };
}

export function findScript(folder: string): string {
  // Neither `.js.map` nor `.js.hbc` matches, so the script is still found after compiling.
  const name = readdirSync(folder, { recursive: true, encoding: 'utf8' }).find((name) => name.endsWith('.js'));
  if (!name) throw new Error(`no script in ${folder}`);
  return join(folder, name);
}
