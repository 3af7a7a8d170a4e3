// expo-file-system over a disk that outlives the process, which can be killed at any step of its writing.
const texts = new Map<string, string>();
let stepsToLive = Number.POSITIVE_INFINITY;

export const disk = {
  texts,
  get isProcessKilled() {
    return stepsToLive === 0;
  },
  /** The next process begins; it is killed in the middle of the given step. */
  startProcess(lifetimeInSteps = Number.POSITIVE_INFINITY): void {
    stepsToLive = lifetimeInSteps;
  },
};

/** The last step of a killed process stays half done, and no other follows it. */
async function step(change: () => void, leaveHalfDone: () => void = () => undefined): Promise<void> {
  if (stepsToLive > 1) change();
  if (stepsToLive === 1) leaveHalfDone();
  stepsToLive = Math.max(0, stepsToLive - 1);
  if (stepsToLive === 0) throw new Error('killed');
}

export const Paths = { document: 'disk' };

export class File {
  readonly uri: string;

  constructor(
    folder: Directory,
    readonly name: string,
  ) {
    this.uri = `${folder.uri}/${name}`;
  }

  get exists() {
    return texts.has(this.uri);
  }

  async text() {
    return texts.get(this.uri);
  }

  delete() {
    texts.delete(this.uri);
  }
}

export class Directory {
  readonly uri: string;
  readonly exists = true;

  constructor(parent: string, name: string) {
    this.uri = `${parent}/${name}`;
  }

  create() {}

  list() {
    return [...texts.keys()].map((uri) => new File(this, uri.slice(this.uri.length + 1)));
  }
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
