/**
 * Stores texts as files in the app's own folder. A name has up to 128 letters, digits and the characters . _ - and
 * begins with a letter or digit. Failures are thrown as a FileStorageError; a missing file is not a failure.
 */
export type FileStorage = {
  read(name: string): Promise<string | undefined>;
  /** Writes atomically: even if the app is killed meanwhile, the file holds either the old text or the new one. */
  write(name: string, text: string): Promise<void>;
  remove(name: string): Promise<void>;
  /** The stored names in alphabetical order. */
  list(prefix?: string): Promise<string[]>;
  /** Deletes temporary files of interrupted writes. */
  removeLeftovers(): Promise<void>;
};

export type FileStorageErrorCode = 'invalid-name' | 'failed';

export class FileStorageError extends Error {
  override readonly name = 'FileStorageError';

  constructor(
    message: string,
    readonly code: FileStorageErrorCode,
  ) {
    super(message);
  }
}
