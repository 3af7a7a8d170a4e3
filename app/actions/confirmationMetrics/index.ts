import type { ConfirmationMetrics } from '~/reducers/confirmationMetrics/types';

/** Adds to what analytics will tell of a transaction or a batch. */
export const updateConfirmationMetric = (payload: { id: string; params: Partial<ConfirmationMetrics> }) =>
  ({ type: 'confirmationMetrics/updateConfirmationMetric', payload }) as const;
