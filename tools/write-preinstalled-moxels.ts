import { writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { buildMoxel } from 'local-world';

/**
 * Writes the Moxels that ship with the app as texts: `npx tsx tools/write-preinstalled-moxels.ts` after each change of
 * one in the folder `moxels`, and of a package in it. Wallets take the new code at their next start, also under the same
 * version; only a lower version is ignored.
 */
const FOLDER = new URL('../packages/preinstalled-moxels/src/built/', import.meta.url);
const SHIPPED = ['message-signing', 'solana-wallet', 'bitcoin-wallet', 'tron-wallet', 'stellar-wallet'];

export async function describePreinstalledMoxels(): Promise<{ file: string; text: string }[]> {
  const built = await Promise.all(
    SHIPPED.map(async (name) => {
      const { moxelId, manifest, sourceCode } = await buildMoxel(name);
      return [
        {
          name: `${name}.manifest.ts`,
          lines: [
            `export const moxelId = ${JSON.stringify(moxelId)};`,
            `export const manifest = ${JSON.stringify(manifest)};`,
          ],
        },
        { name: `${name}.source.ts`, lines: [`export const sourceCode = ${JSON.stringify(sourceCode)};`] },
      ];
    }),
  );
  return built.flat().map(({ name, lines }) => ({
    file: fileURLToPath(new URL(name, FOLDER)),
    text: [
      '// Written by tools/write-preinstalled-moxels.ts.',
      '// biome-ignore-all format: in one piece',
      '// biome-ignore-all lint: a bundle',
      ...lines,
      '',
    ].join('\n'),
  }));
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  for (const { file, text } of await describePreinstalledMoxels()) writeFileSync(file, text);
}
