import { randomUUID } from 'node:crypto';
import { stubModules } from './stub';

const ABSENT = ['EXDevLauncher', 'ExpoGo', 'ExpoUpdates', 'NativeModulesProxy'];

/** Expo's native side. A module needs a line here only if a stub's silence stops its library. */
export function createExpo(files: Record<string, string>): object {
  const known = {
    ExpoApplication: { nativeApplicationVersion: '1.0.0', nativeBuildVersion: '1' },
    ExpoAsset: { downloadAsync: async () => 'file:///asset' },
    ExpoFetchModule: { NativeRequest: UnansweredRequest, NativeResponse: Emitter },
    ExpoFontLoader: { getLoadedFonts: () => [] },
    ExpoLocalization: { getLocales: () => [{ languageTag: 'en-US' }] },
    ExponentConstants: { manifest: null, executionEnvironment: 'bare' },
    ExponentFileSystem: createLegacyFileSystem(files),
    FileSystem: createFileSystem(files),
  };
  return {
    EventEmitter: Emitter,
    NativeModule: Emitter,
    SharedObject: Emitter,
    SharedRef: Emitter,
    uuidv4: randomUUID,
    getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
    modules: stubModules(known, ABSENT),
  };
}

class Emitter {
  addListener() {
    return { remove() {} };
  }
  removeListener() {}
  removeAllListeners() {}
  emit() {}
}

class UnansweredRequest {
  start = () => new Promise(() => {});
  cancel() {}
}

/** One folder, which holds these files. */
function createFileSystem(files: Record<string, string>): object {
  // The library's classes reach these by `super`, which finds no fields.
  class Entry {
    readonly #uri: string;
    constructor(uri: string) {
      this.#uri = uri;
    }
    get uri() {
      return this.#uri;
    }
    validatePath() {}
    create() {}
    delete() {
      delete files[nameOf(this.uri)];
    }
  }
  class FileSystemFile extends Entry {
    get exists() {
      return files[nameOf(this.uri)] !== undefined;
    }
    async text() {
      return files[nameOf(this.uri)];
    }
  }
  class FileSystemDirectory extends Entry {
    readonly exists = true;
    listAsRecords() {
      return Object.keys(files).map((name) => ({ isDirectory: false, uri: `${this.uri}/${name}` }));
    }
  }
  return { FileSystemFile, FileSystemDirectory, documentDirectory: 'file:///files/', cacheDirectory: 'file:///cache/' };
}

function createLegacyFileSystem(files: Record<string, string>): object {
  return {
    async writeAsStringAsync(uri: string, text: string) {
      files[nameOf(uri)] = text;
    },
    async moveAsync({ from, to }: { from: string; to: string }) {
      files[nameOf(to)] = files[nameOf(from)]!;
      delete files[nameOf(from)];
    },
  };
}

function nameOf(uri: string): string {
  return decodeURIComponent(uri.split('/').at(-1) ?? '');
}
