import type { RootState } from '~/store/types';

export const selectConfirmationMetrics = (state: RootState) => state.confirmationMetrics.metricsById;

export const selectConfirmationMetricsById = (state: RootState, id: string | undefined) =>
  id === undefined ? undefined : selectConfirmationMetrics(state)[id];
