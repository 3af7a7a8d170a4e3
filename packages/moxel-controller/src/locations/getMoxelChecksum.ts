import { isObject } from '@nembra/primitives';
import { sha256 } from '@noble/hashes/sha2';
import { utf8ToBytes } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import { createPause, joinBytes } from './files';
import type { MoxelFile } from './types';

export type ChecksummedFiles = {
  manifest: { path: string; result: object };
  sourceCode: Pick<MoxelFile, 'path' | 'value'>;
  svgIcon?: Pick<MoxelFile, 'path' | 'value'>;
  auxiliaryFiles: readonly Pick<MoxelFile, 'path' | 'value'>[];
  localizationFiles: readonly Pick<MoxelFile, 'path' | 'value'>[];
};

/**
 * The checksum in a manifest's `source.shasum`. The registry identifies Moxels by it: never change how it is
 * computed.
 */
export function getMoxelChecksum(moxel: ChecksummedFiles): Promise<string> {
  const { manifest, sourceCode, svgIcon, auxiliaryFiles, localizationFiles } = moxel;
  const files = [
    { path: manifest.path, value: utf8ToBytes(toChecksummableText(manifest.result)) },
    sourceCode,
    ...(svgIcon ? [svgIcon] : []),
    ...auxiliaryFiles,
    ...localizationFiles,
  ];
  return checksumFiles(files);
}

/** Covers the name and the content of each file, and their order. */
async function checksumFiles(files: readonly Pick<MoxelFile, 'path' | 'value'>[]): Promise<string> {
  const digests: Uint8Array[] = [];
  for (const { path, value } of files) digests.push(sha256(utf8ToBytes(path)), await digest(value));
  return base64.encode(sha256(joinBytes(digests)));
}

async function digest(value: Uint8Array): Promise<Uint8Array> {
  const pause = createPause();
  const hash = sha256.create();
  const step = 16_384;
  for (let at = 0; at < value.length; at += step) {
    hash.update(value.subarray(at, at + step));
    await pause();
  }
  return hash.digest();
}

/** Returns the same string for the same content, regardless of formatting. The checksum itself is left out. */
function toChecksummableText(manifest: object): string {
  const { source, ...rest } = manifest as { source: Record<string, unknown> };
  const { shasum: _, ...files } = source;
  return JSON.stringify(sortKeys({ ...rest, source: files }));
}

function sortKeys(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(sortKeys);
  if (!isObject(value)) return value;
  const names = Object.keys(value).sort();
  return names.map((name) => [name, sortKeys(value[name])]);
}
