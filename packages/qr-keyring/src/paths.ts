/** One step of a derivation path; "*" stands for the account's index. */
export type PathStep = { index: number | '*'; isHardened: boolean };

export function writePath(steps: readonly PathStep[]): string {
  return steps.map(({ index, isHardened }) => `${index}${isHardened ? "'" : ''}`).join('/');
}

export function readPath(path: string): PathStep[] {
  return path.split('/').flatMap((step) => {
    const [, index, mark] = /^(\d+|\*)('?)$/.exec(step) ?? [];
    return index ? [{ index: index === '*' ? '*' : Number(index), isHardened: mark === "'" }] : [];
  });
}
