/*
 * Builds page scripts with Vite in memory and keeps the resulting code by page name for the life
 * of the process.
 */
import { fileURLToPath } from 'node:url';

const bundles = new Map<string, Promise<string>>();

/** Bundles a page's script for browsers, on the first request. */
export function bundle(name: string): Promise<string> {
  // The map holds promises, not finished code, so requests that arrive during a build share it.
  const known = bundles.get(name) ?? build(fileURLToPath(new URL(`./${name}.ts`, import.meta.url)));
  bundles.set(name, known);
  return known;
}

async function build(input: string): Promise<string> {
  const vite = await import('vite');
  const result = await vite.build({
    configFile: false,
    logLevel: 'error',
    build: { write: false, target: 'es2022', rollupOptions: { input, output: { codeSplitting: false } } },
  });
  // Vite may return one result or an array; flat() accepts both.
  const [made] = [result].flat();
  const code = made && 'output' in made ? made.output[0].code : undefined;
  if (!code) throw new Error(`${input} could not be bundled`);
  return code;
}
