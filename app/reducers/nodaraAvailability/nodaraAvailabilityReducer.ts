import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { NodaraAvailabilityState } from './types';

export const nodaraAvailabilityReducer = createSliceReducer<
  NodaraAvailabilityState,
  CreatedActions<typeof import('~/actions/nodaraAvailability')>
>(
  { isBlocked: false },
  {
    NODARA_AVAILABILITY_BLOCKED: () => ({ isBlocked: true }),
    NODARA_AVAILABILITY_NOT_BLOCKED: () => ({ isBlocked: false }),
  },
);
