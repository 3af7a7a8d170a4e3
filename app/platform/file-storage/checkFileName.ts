import { FileStorageError } from './types';

// Names with a leading dot are reserved for files that are still being written.
const FILE_NAME = /^[A-Za-z0-9][A-Za-z0-9._-]{0,127}$/;

export function checkFileName(name: string): void {
  if (!FILE_NAME.test(name)) throw new FileStorageError(`Not a file name: ${JSON.stringify(name)}`, 'invalid-name');
}
