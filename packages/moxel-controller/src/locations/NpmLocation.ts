/*
 * Resolves a version range against a package registry, downloads the matching tarball and serves
 * single files from it. The first request for a file triggers the download, and later ones read
 * from the same map. The archive passes through a size check while it is unpacked, and its
 * `package.json` must match the requested name before a file is handed out.
 */
import { fetchJson } from '@nembra/controller-host';
import { assert } from '@nembra/moxel-utils';
import { tryParseJson } from '@nembra/primitives';
import { Gunzip } from 'fflate';
import { parseTar } from 'nanotar';
import { maxSatisfying } from 'semver';
import * as v from 'valibot';
import { createFile, createPause, joinBytes, MAX_FILE_SIZE } from './files';
import { fetchBytes, MANIFEST_FILE } from './HttpLocation';
import { NameStruct, NpmMoxelPackageJsonStruct } from './schemas';
import type { LocationOptions, MoxelFile, MoxelLocation } from './types';
import { readManifest } from './validateFetchedMoxel';

export const NpmMoxelFileNames = { PackageJson: 'package.json', Manifest: MANIFEST_FILE } as const;

const PackageRecordSchema = v.object({
  versions: v.record(v.string(), v.object({ dist: v.object({ tarball: v.string() }) })),
});

/** A package of the npm registry, unpacked in memory. */
export class NpmLocation implements MoxelLocation {
  readonly shouldAlwaysReload = false;
  readonly #name: string;
  readonly #options: LocationOptions;
  /**
   * Holds the promise rather than the finished map, so that overlapping calls to `fetch` share one
   * download.
   */
  #files: Promise<Map<string, MoxelFile>> | undefined;

  constructor(id: URL, options: LocationOptions) {
    this.#name = decodeURIComponent(id.pathname);
    assert(v.is(NameStruct, this.#name), 'Invalid Moxel Id');
    this.#options = options;
  }

  async manifest() {
    const { value, data } = await this.fetch(NpmMoxelFileNames.Manifest);
    return readManifest(NpmMoxelFileNames.Manifest, value, data.canonicalPath);
  }

  async fetch(path: string): Promise<MoxelFile> {
    this.#files ??= this.#download();
    // The lookup is exact, without normalising: `dist/a.js` is found where `./dist/a.js` is not.
    const file = (await this.#files).get(path);
    assert(file, `The package "${this.#name}" has no file "${path}".`);
    return file;
  }

  async #download(): Promise<Map<string, MoxelFile>> {
    const { packagesUrl = '', versionRange = '*', fetch: fetchFunction } = this.#options;
    const url = `${packagesUrl}/${this.#name.replace('/', '%2f')}`;
    const { versions } = v.parse(PackageRecordSchema, await fetchJson(url, { fetchFunction }));
    const version = maxSatisfying(Object.keys(versions), versionRange);
    assert(version, `Failed to find a version of "${this.#name}" that satisfies "${versionRange}".`);
    // The record may give a relative tarball URL, hence the base. The origin is compared before
    // the download, as the request carries the caller's fetch options.
    const tarball = new URL(versions[version]!.dist.tarball, `${packagesUrl}/`);
    const isOfRegistry = tarball.origin === new URL(packagesUrl).origin;
    assert(isOfRegistry, `The package "${this.#name}" lies outside its registry.`);

    const archive = await unpack(await fetchBytes(tarball.href, this.#options));
    const files = new Map<string, MoxelFile>();
    for (const { name, data, type } of parseTar(archive)) {
      // All files are in one folder, whose name can differ.
      const path = name.replace(/^[^/]*\//, '');
      // An entry `package/dist/a.js` is stored as `dist/a.js`. The canonical path names the
      // resolved version, not the range.
      if (data && type !== 'directory') files.set(path, createFile(path, data, `npm:${this.#name}@${version}/${path}`));
    }
    const description = tryParseJson(new TextDecoder().decode(files.get(NpmMoxelFileNames.PackageJson)?.value));
    const isMoxel = v.is(NpmMoxelPackageJsonStruct, description) && description.name === this.#name;
    assert(isMoxel, `The package "${this.#name}" is not the one that was asked for.`);
    return files;
  }
}

/** Limits the size during unpacking, since a small archive can contain a huge file. */
async function unpack(archive: Uint8Array): Promise<Uint8Array> {
  const chunks: Uint8Array[] = [];
  let size = 0;
  // The callback runs during `push`, so a failed assertion leaves the loop below before more is
  // unpacked.
  const gunzip = new Gunzip((chunk) => {
    size += chunk.length;
    assert(size <= MAX_FILE_SIZE, `The Moxel is larger than ${MAX_FILE_SIZE / 1_000_000} MB.`);
    chunks.push(chunk);
  });
  const pause = createPause();
  const step = 4_096;
  // The last step is flagged as final: 10,000 bytes are pushed at 0, 4,096 and 8,192, and only the
  // third push reaches the end.
  for (let at = 0; at < archive.length; at += step) {
    gunzip.push(archive.subarray(at, at + step), at + step >= archive.length);
    await pause();
  }
  return joinBytes(chunks);
}
