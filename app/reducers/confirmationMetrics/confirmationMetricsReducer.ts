/*
 * Collects metrics for each confirmation under its id. Updates may be partial, since each is
 * merged deeply into what is stored.
 */
import { isObject } from '@nembra/primitives';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { ConfirmationMetrics, ConfirmationMetricsState } from './types';

type Action = CreatedActions<typeof import('~/actions/confirmationMetrics')>;

const NO_METRICS: ConfirmationMetrics = { properties: {}, sensitiveProperties: {} };

export const confirmationMetricsReducer = createSliceReducer<ConfirmationMetricsState, Action>(
  { metricsById: {} },
  {
    'confirmationMetrics/updateConfirmationMetric': ({ payload: { id, params } }, { metricsById }) => ({
      metricsById: { ...metricsById, [id]: merge(metricsById[id] ?? NO_METRICS, params) as ConfirmationMetrics },
    }),
  },
);

/** Merges objects by key and lists by index. An undefined value keeps the old one. */
function merge(stored: unknown, given: unknown): unknown {
  if (given === undefined) return stored;
  // Values that aren't two objects or two lists can't be merged, so the new one replaces the old.
  if (!isObject(stored) || !isObject(given) || Array.isArray(stored) !== Array.isArray(given)) return given;
  const merged = Object.entries(given).map(([key, value]) => [key, merge(stored[key], value)]);
  // Copies into a new container, which leaves the stored state and NO_METRICS unchanged. Merging
  // [9] into [1, 2, 3] gives [9, 2, 3].
  return Object.assign(Array.isArray(stored) ? [] : {}, stored, Object.fromEntries(merged));
}
