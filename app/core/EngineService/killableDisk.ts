// Replaces expo-file-system/legacy with a disk that outlives the process, which can be killed at any step of its
// writing.
const FOLDER = 'disk/persistStore';
const texts = new Map<string, string>();
let stepsToLive = Number.POSITIVE_INFINITY;

export const disk = {
  texts,
  get isProcessKilled() {
    return stepsToLive === 0;
  },
  /** Starts the next process, which is killed in the middle of the given step. */
  startProcess(lifetimeInSteps = Number.POSITIVE_INFINITY): void {
    stepsToLive = lifetimeInSteps;
  },
};

/** The last step of a killed process stays half done, and the following ones do nothing. */
async function step(change: () => void, leaveHalfDone: () => void = () => undefined): Promise<void> {
  if (stepsToLive > 1) change();
  if (stepsToLive === 1) leaveHalfDone();
  stepsToLive = Math.max(0, stepsToLive - 1);
  if (stepsToLive === 0) throw new Error('killed');
}

export const documentDirectory = 'disk/';

export async function getInfoAsync(path: string) {
  return { exists: path === FOLDER || texts.has(path) };
}

export async function makeDirectoryAsync() {}

export async function readDirectoryAsync() {
  return [...texts.keys()].map((path) => path.slice(FOLDER.length + 1));
}

export async function readAsStringAsync(path: string) {
  return texts.get(path);
}

export async function deleteAsync(path: string) {
  texts.delete(path);
}

export function writeAsStringAsync(uri: string, text: string): Promise<void> {
  return step(
    () => texts.set(uri, text),
    () => texts.set(uri, text.slice(0, text.length / 2)),
  );
}

export function moveAsync({ from, to }: { from: string; to: string }): Promise<void> {
  return step(() => {
    texts.set(to, texts.get(from) ?? '');
    texts.delete(from);
  });
}
