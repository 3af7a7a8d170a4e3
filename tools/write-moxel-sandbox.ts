import { writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';

/**
 * Writes the script in which Moxels run as a text, for the page that carries it: `npx tsx tools/write-moxel-sandbox.ts`
 * after each change of `packages/moxel-sandbox/src/inside` and each update of `ses`.
 */
export const SANDBOX_SCRIPT_FILE = fileURLToPath(
  new URL('../packages/moxel-sandbox/src/sandboxScript.ts', import.meta.url),
);

export async function describeSandboxScript(): Promise<string> {
  const entry = fileURLToPath(new URL('../packages/moxel-sandbox/src/inside/index.ts', import.meta.url));
  const { outputFiles } = await build({
    entryPoints: [entry],
    bundle: true,
    minify: true,
    write: false,
    format: 'iife',
    target: 'es2022',
  });
  return [
    '// Written by tools/write-moxel-sandbox.ts.',
    '// biome-ignore-all format: a script in one piece',
    '// biome-ignore-all lint/suspicious/noTemplateCurlyInString: they belong to the script',
    `export const SANDBOX_SCRIPT = ${JSON.stringify(outputFiles[0]!.text)};`,
    '',
  ].join('\n');
}

if (process.argv[1] === fileURLToPath(import.meta.url))
  writeFileSync(SANDBOX_SCRIPT_FILE, await describeSandboxScript());
