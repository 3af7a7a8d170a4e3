import type { Json } from '@nembra/primitives';
import * as v from 'valibot';
import { ThresholdVersion } from './enums';
import { generateDeterministicRandomNumber } from './generateDeterministicRandomNumber';
import type { FeatureFlags } from './types';

export type ResolvedFlags = { flags: FeatureFlags; groups: Record<string, string> };

/** One user group: those whose number lies below its threshold, and not below that of a group before it. */
const GroupSchema = v.object({
  name: v.string(),
  scope: v.object({ type: v.literal('threshold'), value: v.number() }),
  thresholdVersion: v.optional(v.number()),
  value: v.custom<Json>((value) => value !== undefined),
});
const GroupsSchema = v.pipe(v.array(GroupSchema), v.minLength(1));

/**
 * Gives each flag that is split among users the value of this user's group, and says which group that is. Without an id,
 * or where no group takes the user, there is no flag.
 */
export function resolveThresholdFlags(rawFlags: FeatureFlags, userId: string): ResolvedFlags {
  const resolved: ResolvedFlags = { flags: {}, groups: {} };
  for (const [key, value] of Object.entries(rawFlags)) {
    const groups = v.safeParse(GroupsSchema, value);
    if (!groups.success) {
      resolved.flags[key] = value;
      continue;
    }
    // With the key, or the same users would be the first to try everything.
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
