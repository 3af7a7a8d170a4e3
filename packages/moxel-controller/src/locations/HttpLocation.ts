/*
 * Loads a Moxel's files one by one from below a base URL, with a time limit and a size limit on
 * each request.
 */
import { fetchAndRead, HttpError } from '@nembra/controller-host';
import { createFile, MAX_FILE_SIZE, normalizeRelative, readLimited } from './files';
import type { LocationOptions, MoxelFile, MoxelLocation } from './types';
import { readManifest } from './validateFetchedMoxel';

export const MANIFEST_FILE = 'moxel.manifest.json';
const PATIENCE_MS = 60_000;

/** A Moxel in a folder on a web server. */
export class HttpLocation implements MoxelLocation {
  readonly shouldAlwaysReload: boolean = false;
  readonly #url: string;
  readonly #options: LocationOptions;

  constructor(url: URL, options: LocationOptions) {
    // The base must end in a slash, or `new URL` would replace its last segment: a file `a.js`
    // resolved against `/pkg` gives `/a.js`, against `/pkg/` it gives `/pkg/a.js`.
    this.#url = url.href.replace(/\/?$/, '/');
    this.#options = options;
  }

  async manifest() {
    const { value, data } = await this.fetch(MANIFEST_FILE);
    return readManifest(MANIFEST_FILE, value, data.canonicalPath);
  }

  async fetch(path: string): Promise<MoxelFile> {
    // Normalising throws on paths with `..` steps, which could otherwise resolve to a place
    // outside the folder.
    const url = new URL(normalizeRelative(path), this.#url).href;
    return createFile(path, await fetchBytes(url, this.#options), url);
  }
}

export function fetchBytes(url: string, { fetch: fetchFunction, fetchOptions }: LocationOptions): Promise<Uint8Array> {
  // `fetchOptions` is spread last, so an entry of the same name overrides the timeout.
  return fetchAndRead(url, { fetchFunction, timeoutMs: PATIENCE_MS, ...fetchOptions }, (response) => {
    if (!response.ok) throw new HttpError(response.status, `Failed to fetch the Moxel: status ${response.status}.`);
    return readLimited(response, MAX_FILE_SIZE);
  });
}
