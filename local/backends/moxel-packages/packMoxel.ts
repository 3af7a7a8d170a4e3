/*
 * Writes the files to a temporary folder, lets npm pack them there and returns the archive's
 * bytes; npm must be installed.
 */
import { execFile } from 'node:child_process';
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';

/** Packs files into the archive that `npm pack` would make. */
export async function packMoxel(files: Record<string, Uint8Array>): Promise<Uint8Array> {
  const folder = await mkdtemp(join(tmpdir(), 'moxel-'));
  try {
    for (const [path, value] of Object.entries(files)) {
      await mkdir(dirname(join(folder, path)), { recursive: true });
      await writeFile(join(folder, path), value);
    }
    const { stdout } = await promisify(execFile)('npm', ['pack', '--json', '--ignore-scripts'], { cwd: folder });
    // The JSON can be a list or an object keyed by package; `Object.values` reads both.
    const packed = JSON.parse(stdout) as { filename: string }[] | Record<string, { filename: string }>;
    const [{ filename }] = Object.values(packed) as [{ filename: string }];
    return new Uint8Array(await readFile(join(folder, filename)));
  } finally {
    // Runs after a failure too, and takes the archive along, as npm writes it into this folder.
    await rm(folder, { recursive: true });
  }
}
