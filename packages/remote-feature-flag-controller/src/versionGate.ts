import { isObject } from '@nembra/primitives';

/** A flag that applies from a version of the app on. */
export type VersionGatedFeatureFlag = { enabled: boolean; minimumVersion: string };

export function isVersionGatedFeatureFlag(value: unknown): value is VersionGatedFeatureFlag {
  return isObject(value) && typeof value.enabled === 'boolean' && typeof value.minimumVersion === 'string';
}

/** Whether a version-gated flag is on. It may be wrapped once in `value`. Undefined for any other form. */
export function isVersionGateOpen(flag: unknown, appVersion: string): boolean | undefined {
  const gate = isObject(flag) && !isVersionGatedFeatureFlag(flag) ? flag.value : flag;
  if (!isVersionGatedFeatureFlag(gate)) return undefined;
  return gate.enabled && isVersionAtLeast(appVersion, gate.minimumVersion);
}

/** Whether a version is equal to or above the minimum. False when either is invalid. */
export function isVersionAtLeast(version: string | undefined, minimumVersion: string | undefined): boolean {
  const order = compareVersions(version ?? '', minimumVersion ?? '');
  return order !== undefined && order >= 0;
}

/** The major, minor and patch numbers of a version; "unknown" when it is invalid. */
export function toBaseVersion(version: string): string {
  return parseVersion(version)?.numbers.join('.') ?? 'unknown';
}

/** Returns a number below, equal to or above 0 by the order of semantic versions; undefined when either is invalid. */
export function compareVersions(left: string, right: string): number | undefined {
  const a = parseVersion(left);
  const b = parseVersion(right);
  if (!a || !b) return undefined;
  const difference = a.numbers.map((number, index) => number - b.numbers[index]!).find((part) => part !== 0);
  return difference ?? comparePreReleases(a.preRelease, b.preRelease);
}

function parseVersion(text: string): { numbers: number[]; preRelease: string[] } | undefined {
  const match = /^v?(\d+)(?:\.(\d+))?(?:\.(\d+))?(?:-([\w.-]+))?(?:\+[\w.-]+)?$/.exec(text.trim());
  if (!match) return undefined;
  const [, major, minor = 0, patch = 0, preRelease] = match;
  return { numbers: [major, minor, patch].map(Number), preRelease: preRelease?.split('.') ?? [] };
}

function comparePreReleases(left: string[], right: string[]): number {
  // A release version is above all of its pre-release versions.
  if (left.length === 0 || right.length === 0) return right.length - left.length;
  for (let index = 0; index < Math.max(left.length, right.length); index++) {
    const [a, b] = [left[index], right[index]];
    if (a === b) continue;
    if (a === undefined || b === undefined) return a === undefined ? -1 : 1;
    const [isNumberA, isNumberB] = [a, b].map((part) => /^\d+$/.test(part));
    if (isNumberA && isNumberB) return Number(a) - Number(b);
    if (isNumberA !== isNumberB) return isNumberA ? -1 : 1;
    return a < b ? -1 : 1;
  }
  return 0;
}
