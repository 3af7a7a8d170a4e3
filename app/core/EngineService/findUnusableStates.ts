/**
 * Finds the states without which the Engine can be built. `canBuildFrom` is called with parts of the list. If it
 * refuses even an empty list, the states are not to blame and the result is empty.
 */
export function findUnusableStates(names: readonly string[], canBuildFrom: (names: string[]) => boolean): string[] {
  if (!canBuildFrom([])) return [];
  const unusable: string[] = [];
  let rest = [...names];
  while (!canBuildFrom(rest)) {
    let good = 0;
    let bad = rest.length;
    while (bad - good > 1) {
      const middle = Math.floor((good + bad) / 2);
      if (canBuildFrom(rest.slice(0, middle))) good = middle;
      else bad = middle;
    }
    unusable.push(rest[good] as string);
    rest = rest.filter((_, place) => place !== good);
  }
  return unusable;
}
