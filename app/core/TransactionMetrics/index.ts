export {
  EMPTY_METRICS,
  getHashMetricsProperties,
  getRPCMetricsProperties,
  getSecurityAlertResponseProperties,
  getSimulationValuesProperties,
  getStxMetricsProperties,
  getSwapTransactionActiveAbTestProperties,
  isFinalizedEvent,
} from './builders';
export { CONFIRMATION_EVENT_LOCATIONS, TOOLTIP_TYPES, TRANSACTION_EVENTS } from './constants';
export {
  generateEvent,
  getConfirmationMetrics,
  handleTransactionAddedEventForMetrics,
  handleTransactionApprovedEventForMetrics,
  handleTransactionFinalizedEventForMetrics,
  handleTransactionRejectedEventForMetrics,
  handleTransactionSubmittedEventForMetrics,
  retryIfEngineNotInitialized,
} from './handlers';
export type { MetricsBuilder, MetricsContext, MetricsRequest, PropertySet } from './types';
