import { createHash, randomUUID } from 'node:crypto';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';

export const CACHE = fileURLToPath(new URL('../../.cache/contracts/', import.meta.url));

/** Makes what takes seconds once for as long as `from`, all that it is made from, stays the same. */
export async function keepOnDisk<T>({ from, make }: { from: string[]; make: () => Promise<T> }): Promise<T> {
  const hash = createHash('sha256');
  for (const text of from) hash.update(text);
  const cached = `${CACHE}${hash.digest('hex')}.json`;
  try {
    return JSON.parse(await readFile(cached, 'utf8'));
  } catch {
    const made = await make();
    // Several worlds may make it at the same time: none may read what another has half written.
    const draft = `${CACHE}${randomUUID()}`;
    await mkdir(CACHE, { recursive: true });
    await writeFile(draft, JSON.stringify(made));
    await rename(draft, cached);
    return made;
  }
}
