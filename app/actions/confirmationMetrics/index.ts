import type { ConfirmationMetrics } from '~/reducers/confirmationMetrics/types';

/** Adds analytics properties of a transaction or batch. */
export const updateConfirmationMetric = (payload: { id: string; params: Partial<ConfirmationMetrics> }) =>
  ({ type: 'confirmationMetrics/updateConfirmationMetric', payload }) as const;
