import { randomUUID } from 'node:crypto';
import { stubModules } from './stub';

const DOCUMENTS = 'file:///data/user/0/com.vornel.wallet/files/';
const FOLDER = `${DOCUMENTS}persistStore`;
const ABSENT = ['EXDevLauncher', 'ExpoGo', 'ExpoUpdates', 'NativeModulesProxy'];

type NativeSide = {
  files: Record<string, string>;
  /** Shows a question of the phone's, and gives the answer that its owner gives. */
  askOwner<Answer>(answer: Answer): Promise<Answer>;
  fetchModule?: object;
};
const GRANTED = { status: 'granted', granted: true, canAskAgain: true, expires: 'never' };

/**
 * Expo's native side. A module needs an entry here only if its library does not work with a stub that never answers.
 */
export function createExpo({
  files,
  askOwner,
  fetchModule = { NativeRequest: UnansweredRequest, NativeResponse: Emitter },
}: NativeSide): object {
  const known = {
    ExpoApplication: { nativeApplicationVersion: '1.0.0', nativeBuildVersion: '1' },
    ExpoCamera: { requestCameraPermissionsAsync: () => askOwner(GRANTED) },
    ExpoNotificationPermissionsModule: { requestPermissionsAsync: () => askOwner(GRANTED) },
    ExpoAsset: { downloadAsync: async () => 'file:///asset' },
    ExpoFetchModule: fetchModule,
    ExpoFontLoader: { getLoadedFonts: () => [] },
    ExpoLocalization: { getLocales: () => [{ languageTag: 'en-US' }] },
    ExponentConstants: { manifest: null, executionEnvironment: 'bare' },
    ExponentFileSystem: createFileSystem(files),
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

/** The app's own folder, in which `files` lie by their names. */
function createFileSystem(files: Record<string, string>): object {
  return {
    documentDirectory: DOCUMENTS,
    getInfoAsync: async (uri: string) => ({ exists: uri === FOLDER || files[nameOf(uri)] !== undefined }),
    readDirectoryAsync: async () => Object.keys(files),
    readAsStringAsync: async (uri: string) => files[nameOf(uri)],
    async writeAsStringAsync(uri: string, text: string) {
      files[nameOf(uri)] = text;
    },
    async moveAsync({ from, to }: { from: string; to: string }) {
      files[nameOf(to)] = files[nameOf(from)]!;
      delete files[nameOf(from)];
    },
    async deleteAsync(uri: string) {
      delete files[nameOf(uri)];
    },
  };
}

function nameOf(uri: string): string {
  if (!uri.startsWith(`${FOLDER}/`)) throw new Error(`No file of the app lies at ${uri}`);
  return uri.slice(FOLDER.length + 1);
}
