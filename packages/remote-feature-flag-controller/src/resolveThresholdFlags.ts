import type { Json } from '@nembra/primitives';
import * as v from 'valibot';
import { ThresholdVersion } from './enums';
import { generateDeterministicRandomNumber } from './generateDeterministicRandomNumber';
import type { FeatureFlags } from './types';

export type ResolvedFlags = { flags: FeatureFlags; groups: Record<string, string> };

/** A user group: it includes the users whose number is below its threshold but not below that of an earlier group. */
const GroupSchema = v.object({
  name: v.string(),
  scope: v.object({ type: v.literal('threshold'), value: v.number() }),
  thresholdVersion: v.optional(v.number()),
  value: v.custom<Json>((value) => value !== undefined),
});
const GroupsSchema = v.pipe(v.array(GroupSchema), v.minLength(1));

/**
 * Sets each split flag to the value of the user's group, and returns the group's name. Without an id or a matching
 * group, the flag is left out.
 */
export function resolveThresholdFlags(rawFlags: FeatureFlags, userId: string): ResolvedFlags {
  const resolved: ResolvedFlags = { flags: {}, groups: {} };
  for (const [key, value] of Object.entries(rawFlags)) {
    const groups = v.safeParse(GroupsSchema, value);
    if (!groups.success) {
      resolved.flags[key] = value;
      continue;
    }
    // The flag's key is included, or the same users would always be the first to get new features.
    const number = generateDeterministicRandomNumber(`${userId}${key}`);
    const group = userId ? groups.output.find(({ scope }) => number < scope.value) : undefined;
    if (!group) continue;
    const { name, thresholdVersion } = group;
    resolved.groups[key] = name;
    resolved.flags[key] =
      thresholdVersion === ThresholdVersion.DirectValue ? group.value : { name, value: group.value };
  }
  return resolved;
}
