/*
 * Holds at most one attribution record: saving replaces the earlier one whole, and clearing sets
 * null. The reducer doesn't compare capturedAt with the TTL, so an old record stays stored.
 */
import { DAY } from '~/constants/time';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { AttributionState } from './types';

/** The age after which a record is ignored. */
export const ATTRIBUTION_DEFAULT_TTL_MS = 7 * DAY;

export const attributionReducer = createSliceReducer<
  AttributionState,
  CreatedActions<typeof import('~/actions/attribution')>
>(
  { attribution: null },
  {
    SAVE_ATTRIBUTION: ({ attribution }) => ({ attribution }),
    CLEAR_ATTRIBUTION: () => ({ attribution: null }),
  },
);
