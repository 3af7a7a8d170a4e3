/*
 * Attaches A/B test assignments to analytics events. For each mapping that fits the event's name
 * and properties, the variant is resolved from the flags or threshold groups, and the active ones
 * are merged with the list that the event brought along. The input event is not changed.
 */
import type { AnalyticsTrackingEvent } from '@nembra/analytics-controller';
import type { FeatureFlags } from '@nembra/remote-feature-flag-controller';
import {
  createActiveABTestAssignment,
  mergeActiveAbTestAssignmentLists,
  normalizeActiveABTestAssignments,
  resolveABTestAssignment,
} from './assignments';
import { AB_TEST_ANALYTICS_MAPPINGS } from './mappings';
import type { ABTestAnalyticsMapping } from './types';

type EnrichedEvent = Pick<AnalyticsTrackingEvent, 'name' | 'properties'>;

/** Adds the user's A/B tests to an event that carries them. Properties that the event has already are kept. */
export function enrichWithABTests<Event extends EnrichedEvent>(
  event: Event,
  flags: FeatureFlags,
  thresholdGroups: Readonly<Record<string, string>>,
  mappings: readonly ABTestAnalyticsMapping[] = AB_TEST_ANALYTICS_MAPPINGS,
): Event {
  const assignments = mappings
    .filter((mapping) => isCarriedBy(event, mapping))
    .flatMap(({ flagKey, validVariants }) => {
      const { isActive, variantName } = resolveABTestAssignment(flags, flagKey, validVariants, thresholdGroups);
      // Control is carried too when it is a valid variant; only an unresolved test is left out.
      return isActive ? [createActiveABTestAssignment(flagKey, variantName)] : [];
    });
  // Here the event's own list stays as it is, malformed entries included.
  if (assignments.length === 0) return event;
  const ownAssignments = normalizeActiveABTestAssignments(event.properties.active_ab_tests);
  // The order matters because the first assignment of a key is kept: an own `test=control` beats a
  // resolved `test=treatment`.
  const active_ab_tests = mergeActiveAbTestAssignmentLists(ownAssignments, assignments);
  return { ...event, properties: { ...event.properties, active_ab_tests } };
}

function isCarriedBy(
  { name, properties }: EnrichedEvent,
  { eventNames, eventPropertyRequirements }: ABTestAnalyticsMapping,
): boolean {
  // Without requirements for this event the list is empty, and `every` is then true, so the name
  // alone decides.
  const requirements = Object.entries(eventPropertyRequirements?.[name] ?? {});
  return eventNames.includes(name) && requirements.every(([property, value]) => properties[property] === value);
}
