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
  QX_PAY_AMOUNT_INPUT_PREFILL_PRESENTED_KEY,
  QX_PAY_AMOUNT_INPUT_TYPE_KEY,
  QX_PAY_AMOUNT_INPUT_TYPE_PREFILLED,
} from './getNembraPayProperties';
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
