/**
 * Texts kept in files of the app's own folder. A name has up to 128 letters, digits and the signs . _ - and
 * begins with a letter or digit. What cannot be done is thrown as a FileStorageError; a missing file is no error.
 */
export type FileStorage = {
  read(name: string): Promise<string | undefined>;
  /** Afterwards the file holds the old text or the new one, never a part, even if the app is killed meanwhile. */
  write(name: string, text: string): Promise<void>;
  remove(name: string): Promise<void>;
  /** The stored names in alphabetical order. */
  list(prefix?: string): Promise<string[]>;
  /** Deletes what a killed write has left behind. */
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
