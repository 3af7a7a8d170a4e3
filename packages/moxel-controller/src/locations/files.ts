import { wait } from '@nembra/controller-host';
import { AuxiliaryFileEncoding, assert } from '@nembra/moxel-utils';
import { bytesToHex } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import type { MoxelFile } from './types';

/** The limit for one static file, and for a whole package. */
export const MAX_FILE_SIZE = 64_000_000;

const LONGEST_TURN_MS = 20;

/**
 * Returns a function to await between the steps of long work. A site can request the largest package without the
 * user's approval, and checking it would otherwise freeze a phone for a minute.
 */
export function createPause(): () => Promise<void> {
  let since = Date.now();
  return async () => {
    if (Date.now() - since < LONGEST_TURN_MS) return;
    await wait(0);
    since = Date.now();
  };
}

export function createFile(path: string, value: Uint8Array, canonicalPath: string): MoxelFile {
  return { path, value, size: value.length, data: { canonicalPath }, result: undefined };
}

/** Normalises a path inside a package. Throws when it leads out of the package. */
export function normalizeRelative(path: string): string {
  const steps = path.replace(/^(\.?\/)+/, '').split('/');
  const isInside = path !== '' && steps.every((step) => step !== '' && step !== '.' && step !== '..');
  assert(isInside && !path.includes('\\'), `"${path}" is no path inside a Moxel.`);
  return steps.join('/');
}

export function validateAuxiliaryFiles(files: readonly Pick<MoxelFile, 'size'>[]): void {
  const areSmall = files.every(({ size }) => size < MAX_FILE_SIZE);
  assert(areSmall, 'Static files required by the Moxel must be smaller than 64 MB.');
}

/** Converts a file's content to Base64, the form in which it is stored. */
export async function toBase64(value: Uint8Array): Promise<string> {
  const pause = createPause();
  // Three bytes become four characters: with this step size, the pieces join without padding.
  const step = 3 * 4_096;
  let text = '';
  for (let at = 0; at < value.length; at += step) {
    text += base64.encode(value.subarray(at, at + step));
    await pause();
  }
  return text;
}

/** `value` is a file's content in Base64. */
export function encodeAuxiliaryFile(value: string, encoding: AuxiliaryFileEncoding): string {
  if (encoding === AuxiliaryFileEncoding.Base64) return value;
  const bytes = base64.decode(value);
  return encoding === AuxiliaryFileEncoding.Hex ? bytesToHex(bytes) : new TextDecoder().decode(bytes);
}

/** Reads a response, and throws as soon as it is too long. */
export async function readLimited(response: Response, limit: number): Promise<Uint8Array> {
  const tooLarge = () => new Error(`The Moxel is larger than ${limit / 1_000_000} MB.`);
  if (Number(response.headers.get('content-length')) > limit) throw tooLarge();
  if (!response.body) return new Uint8Array(await response.arrayBuffer());
  const reader = response.body.getReader();
  const chunks: Uint8Array[] = [];
  let size = 0;
  for (;;) {
    const { done, value } = await reader.read();
    if (done) return joinBytes(chunks);
    size += value.length;
    chunks.push(value);
    if (size <= limit) continue;
    await reader.cancel();
    throw tooLarge();
  }
}

export function joinBytes(chunks: readonly Uint8Array[]): Uint8Array {
  const joined = new Uint8Array(chunks.reduce((sum, { length }) => sum + length, 0));
  let at = 0;
  for (const chunk of chunks) {
    joined.set(chunk, at);
    at += chunk.length;
  }
  return joined;
}
