/*
 * Stands in for the phone's file system in tests, using synchronous Node calls behind async
 * functions. Two switches cause failures: `killNextWrite` cuts a single write short, while the
 * simulated phone's `isFileStorageFailing` makes every read and write of a text fail until it is
 * reset.
 */
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { simulatedPhone } from '~/platform/simulated-phone';

// Implements expo-file-system/legacy with a real temporary folder.
const root = mkdtempSync(join(tmpdir(), 'file-storage-'));
// An exit handler can only finish synchronous work.
process.on('exit', () => rmSync(root, { recursive: true }));

let isNextWriteKilled = false;

export const documentDirectory = `${root}/`;

export async function getInfoAsync(path: string) {
  return { exists: existsSync(path) };
}

export async function makeDirectoryAsync(path: string, { intermediates = false } = {}) {
  mkdirSync(path, { recursive: intermediates });
}

export async function readDirectoryAsync(path: string) {
  return readdirSync(path);
}

export async function readAsStringAsync(path: string) {
  failWhenToldSo();
  return readFileSync(path, 'utf8');
}

export async function writeAsStringAsync(path: string, text: string) {
  failWhenToldSo();
  // Half of the text reaches the disk before the error: of the 12 characters of 'the new text',
  // 'the ne' remains.
  const written = isNextWriteKilled ? text.slice(0, text.length / 2) : text;
  writeFileSync(path, written);
  if (!isNextWriteKilled) return;
  // Reset before throwing, so that the following write succeeds.
  isNextWriteKilled = false;
  throw new Error('killed');
}

export async function moveAsync({ from, to }: { from: string; to: string }) {
  // Replaces an existing file at `to`.
  renameSync(from, to);
}

export async function deleteAsync(path: string, { idempotent = false } = {}) {
  rmSync(path, { force: idempotent });
}

export function killNextWrite(): void {
  isNextWriteKilled = true;
}

export function namesOnDisk(): string[] {
  // Reads the folder itself, so it also shows the names that the storage's `list` leaves out.
  return readdirSync(join(root, 'persistStore'));
}

function failWhenToldSo(): void {
  if (simulatedPhone.settings.isFileStorageFailing) throw new Error('the disk fails');
}
