/*
 * Wraps an HTTP location for `local:` ids: the prefix is cut off for fetching and put back on the
 * canonical path of whatever is returned.
 */
import { assert } from '@nembra/moxel-utils';
import { HttpLocation } from './HttpLocation';
import type { LocationOptions, MoxelFile, MoxelLocation } from './types';

/** Matches "local:" and the http or https URL of a folder. */
export const isLocalMoxelId = (id: string): boolean => /^local:https?:\/\/[^\s/?#@]+(\/[^\s?#]*)?$/.test(id);

/** A Moxel under development, which is installed again on every request. */
export class LocalLocation implements MoxelLocation {
  readonly shouldAlwaysReload = true;
  readonly #wrapped: HttpLocation;

  constructor(id: URL, options: LocationOptions = {}) {
    assert(isLocalMoxelId(id.href), 'Invalid Moxel Id');
    // The wrapped location gets its own `fetchOptions` below, which would silently replace those
    // of the caller.
    assert(!options.fetchOptions, 'Currently adding fetch options to local: is unsupported.');
    const url = new URL(id.href.slice('local:'.length));
    this.#wrapped = new HttpLocation(url, { ...options, fetchOptions: { headers: { 'Cache-Control': 'no-cache' } } });
  }

  async manifest() {
    return toLocal(await this.#wrapped.manifest());
  }

  async fetch(path: string) {
    return toLocal(await this.#wrapped.fetch(path));
  }
}

/**
 * Copies the file instead of changing it; only `data` is replaced, so the content and its other
 * fields pass through.
 */
const toLocal = <File extends Pick<MoxelFile, 'data'>>(file: File): File => ({
  ...file,
  data: { canonicalPath: `local:${file.data.canonicalPath}` },
});
