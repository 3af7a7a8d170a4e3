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
import { basename, join } from 'node:path';
import { simulatedPhone } from '~/platform/simulated-phone';

// expo-file-system over a real folder of this machine.
const root = mkdtempSync(join(tmpdir(), 'file-storage-'));
process.on('exit', () => rmSync(root, { recursive: true }));

let isNextWriteKilled = false;

export const Paths = { document: root };

class Entry {
  readonly uri: string;

  constructor(folder: string | Entry, name: string) {
    this.uri = join(typeof folder === 'string' ? folder : folder.uri, name);
  }

  get name() {
    return basename(this.uri);
  }

  get exists() {
    return existsSync(this.uri);
  }
}

export class File extends Entry {
  async text() {
    failWhenToldSo();
    return readFileSync(this.uri, 'utf8');
  }

  delete() {
    rmSync(this.uri);
  }
}

export class Directory extends Entry {
  create() {
    mkdirSync(this.uri, { recursive: true });
  }

  list() {
    return readdirSync(this.uri).map((name) => new File(this, name));
  }
}

export async function writeAsStringAsync(path: string, text: string) {
  failWhenToldSo();
  const written = isNextWriteKilled ? text.slice(0, text.length / 2) : text;
  writeFileSync(path, written);
  if (!isNextWriteKilled) return;
  isNextWriteKilled = false;
  throw new Error('killed');
}

export async function moveAsync({ from, to }: { from: string; to: string }) {
  renameSync(from, to);
}

export function killNextWrite(): void {
  isNextWriteKilled = true;
}

export function namesOnDisk(): string[] {
  return readdirSync(join(root, 'persistStore'));
}

function failWhenToldSo(): void {
  if (simulatedPhone.settings.isFileStorageFailing) throw new Error('the disk fails');
}
