import { createHash, randomUUID } from 'node:crypto';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';

export const CACHE = fileURLToPath(new URL('../../.cache/contracts/', import.meta.url));

/** Caches the result of a slow `make` on disk, as long as its inputs `from` stay the same. */
export async function keepOnDisk<T>({ from, make }: { from: string[]; make: () => Promise<T> }): Promise<T> {
  const hash = createHash('sha256');
  for (const text of from) hash.update(text);
  const cached = `${CACHE}${hash.digest('hex')}.json`;
  try {
    return JSON.parse(await readFile(cached, 'utf8'));
  } catch {
    const made = await make();
    // Write to a draft first: another process must not read a half-written file.
    const draft = `${CACHE}${randomUUID()}`;
    await mkdir(CACHE, { recursive: true });
    await writeFile(draft, JSON.stringify(made));
    await rename(draft, cached);
    return made;
  }
}
