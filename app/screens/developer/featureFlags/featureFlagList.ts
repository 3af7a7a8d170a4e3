/*
 * Merges remote feature flags with local overrides into one sorted list, then counts, reads and
 * toggles its entries. Listing a flag gives it a type from the shape of its value, and the helpers
 * that read or toggle it cast the value by that type without checking the shape again, so type and
 * value must stay together.
 */
import type { Json } from '@nembra/primitives';
import type { FeatureFlags } from '@nembra/remote-feature-flag-controller';
import { isVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';

/**
 * A string added here needs a place in BOOLEAN_KINDS or a counter of the same name in
 * FeatureFlagStats; otherwise countFeatureFlags adds 1 to undefined and stores NaN.
 */
export const FeatureFlagType = {
  FeatureFlagBoolean: 'boolean',
  FeatureFlagBooleanWithMinimumVersion: 'boolean with minimum version',
  FeatureFlagBooleanNested: 'boolean nested',
  FeatureFlagObject: 'object',
  FeatureFlagString: 'string',
  FeatureFlagNumber: 'number',
  FeatureFlagArray: 'array',
  FeatureFlagAbTest: 'abTest',
} as const;
export type FeatureFlagType = (typeof FeatureFlagType)[keyof typeof FeatureFlagType];

export type FeatureFlagEntry = { name: string; type: FeatureFlagType; value: Json; isOverridden: boolean };
export type FeatureFlagStats = Record<
  'total' | 'boolean' | 'object' | 'string' | 'number' | 'array' | 'abTest',
  number
>;

const BOOLEAN_KINDS: readonly FeatureFlagType[] = [
  FeatureFlagType.FeatureFlagBoolean,
  FeatureFlagType.FeatureFlagBooleanWithMinimumVersion,
  FeatureFlagType.FeatureFlagBooleanNested,
];

export const isBooleanFlag = ({ type }: Pick<FeatureFlagEntry, 'type'>): boolean => BOOLEAN_KINDS.includes(type);

/** Every flag with its current value, sorted by name. */
export function listFeatureFlags(flags: FeatureFlags, overrides: FeatureFlags): FeatureFlagEntry[] {
  // Overrides are spread last, so they win over a remote value of the same name, and a flag known
  // only from an override is listed too.
  return Object.entries({ ...flags, ...overrides })
    .map(([name, value]) => ({ name, value, type: typeOf(value), isOverridden: Object.hasOwn(overrides, name) }))
    .sort((one, other) => one.name.localeCompare(other.name));
}

export function countFeatureFlags(entries: readonly Pick<FeatureFlagEntry, 'type'>[]): FeatureFlagStats {
  const stats: FeatureFlagStats = { total: 0, boolean: 0, object: 0, string: 0, number: 0, array: 0, abTest: 0 };
  for (const entry of entries) {
    stats.total += 1;
    // The three boolean kinds share one counter; the other type strings are themselves counter
    // names, which is what makes the cast hold.
    stats[isBooleanFlag(entry) ? 'boolean' : (entry.type as keyof FeatureFlagStats)] += 1;
  }
  return stats;
}

/** Whether a boolean flag is on, regardless of its minimum version. */
export function isFlagOn({ type, value }: FeatureFlagEntry): boolean {
  // Expects one of the three boolean kinds. A nested flag keeps its gate one level down: { value:
  // { enabled: true } } is on.
  const gate = type === FeatureFlagType.FeatureFlagBooleanNested ? (value as { value: Json }).value : value;
  return type === FeatureFlagType.FeatureFlagBoolean ? value === true : (gate as { enabled: boolean }).enabled;
}

/** Returns the flag's value turned on or off. */
export function withFlag({ type, value }: FeatureFlagEntry, isOn: boolean): Json {
  if (type === FeatureFlagType.FeatureFlagBoolean) return isOn;
  const record = value as Record<string, Json>;
  if (type === FeatureFlagType.FeatureFlagBooleanWithMinimumVersion) return { ...record, enabled: isOn };
  // What is left is taken as nested: both levels are copied, so the other fields survive and the
  // entry's own value isn't mutated.
  return { ...record, value: { ...(record.value as Record<string, Json>), enabled: isOn } };
}

function typeOf(value: Json): FeatureFlagType {
  if (typeof value === 'boolean') return FeatureFlagType.FeatureFlagBoolean;
  if (typeof value === 'string') return FeatureFlagType.FeatureFlagString;
  if (typeof value === 'number') return FeatureFlagType.FeatureFlagNumber;
  if (Array.isArray(value)) return FeatureFlagType.FeatureFlagArray;
  if (isVersionGatedFeatureFlag(value)) return FeatureFlagType.FeatureFlagBooleanWithMinimumVersion;
  // Optional chaining here and below lets null end as an object.
  if (isVersionGatedFeatureFlag(value?.value)) return FeatureFlagType.FeatureFlagBooleanNested;
  return typeof value?.name === 'string' ? FeatureFlagType.FeatureFlagAbTest : FeatureFlagType.FeatureFlagObject;
}
