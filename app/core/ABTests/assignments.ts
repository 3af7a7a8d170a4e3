import type { FeatureFlags } from '@nembra/remote-feature-flag-controller';

/** An A/B test in which the user takes part, in the form that events carry. */
export type ActiveABTestAssignment = { key: string; value: string; key_value_pair: string };

export type ResolvedABTestAssignment = { variantName: string; isActive: boolean };

const CONTROL = 'control';

export function createActiveABTestAssignment(key: string, value: string): ActiveABTestAssignment {
  return { key, value, key_value_pair: `${key}=${value}` };
}

/** Returns copies of the well-formed assignments in `value`, and leaves out the rest. */
export function normalizeActiveABTestAssignments(value: unknown): ActiveABTestAssignment[] {
  if (!Array.isArray(value)) return [];
  return value
    .filter((entry) => typeof entry?.key === 'string' && typeof entry?.value === 'string')
    .map((entry) => createActiveABTestAssignment(entry.key, entry.value));
}

/** Joins the lists. Of two assignments of one test the first is kept. Returns undefined when the result is empty. */
export function mergeActiveAbTestAssignmentLists(
  ...lists: (readonly ActiveABTestAssignment[] | undefined)[]
): ActiveABTestAssignment[] | undefined {
  const byKey = new Map<string, ActiveABTestAssignment>();
  for (const assignment of lists.flatMap((list) => list ?? [])) {
    if (!byKey.has(assignment.key)) byKey.set(assignment.key, assignment);
  }
  return byKey.size > 0 ? [...byKey.values()] : undefined;
}

/** Reads the variant from the flag, or from the user's group of a split flag. An unknown variant counts as control. */
export function resolveABTestAssignment(
  flags: FeatureFlags | undefined,
  flagKey: string,
  validVariants: readonly string[],
  fallbackAssignments?: Readonly<Record<string, string>>,
): ResolvedABTestAssignment {
  const name = readVariantName(flags?.[flagKey]) ?? fallbackAssignments?.[flagKey];
  const isActive = Boolean(name) && validVariants.includes(name as string);
  return { variantName: isActive ? (name as string) : CONTROL, isActive };
}

function readVariantName(value: unknown): string | undefined {
  const name = typeof value === 'object' && value !== null && 'name' in value ? value.name : value;
  return typeof name === 'string' ? name : undefined;
}
