import type { TransactionMeta } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { selectConfirmationMetricsById } from '~/selectors/confirmationMetrics';
import type { RootState } from '~/store/types';
import { AnalyticsEventBuilder } from '~/util/analytics';
import type { AnalyticsEventDefinition, AnalyticsProperties } from '~/util/analytics/types';
import { createProjectLogger } from '~/util/logger';
import {
  EMPTY_METRICS,
  getBaseProperties,
  getHashMetricsProperties,
  getRPCMetricsProperties,
  getSecurityAlertResponseProperties,
  getSimulationValuesProperties,
  getStxMetricsProperties,
  getSwapTransactionActiveAbTestProperties,
} from './builders';
import { TRANSACTION_EVENTS } from './constants';
import { getNembraPayProperties } from './getNembraPayProperties';
import type { MetricsBuilder, MetricsContext, PropertySet } from './types';

const log = createProjectLogger('transaction-metrics');
const RETRY_MS = 5_000;

/** One entry for each subject. If two set the same property, the later one wins. */
const METRICS_BUILDERS: readonly MetricsBuilder[] = [
  getBaseProperties,
  getSecurityAlertResponseProperties,
  getSimulationValuesProperties,
  getRPCMetricsProperties,
  getStxMetricsProperties,
  getHashMetricsProperties,
  getSwapTransactionActiveAbTestProperties,
  getNembraPayProperties,
];

type Handler = (transactionMeta: TransactionMeta, context: MetricsContext) => Promise<void>;

export const handleTransactionAddedEventForMetrics = createHandler(TRANSACTION_EVENTS.TRANSACTION_ADDED);
export const handleTransactionApprovedEventForMetrics = createHandler(TRANSACTION_EVENTS.TRANSACTION_APPROVED);
export const handleTransactionFinalizedEventForMetrics = createHandler(TRANSACTION_EVENTS.TRANSACTION_FINALIZED);
export const handleTransactionRejectedEventForMetrics = createHandler(TRANSACTION_EVENTS.TRANSACTION_REJECTED);
export const handleTransactionSubmittedEventForMetrics = createHandler(TRANSACTION_EVENTS.TRANSACTION_SUBMITTED);

/** Never fails, because analytics must not affect a payment. */
function createHandler(eventType: AnalyticsEventDefinition): Handler {
  const handle: Handler = async (transactionMeta, context) => {
    if (retryIfEngineNotInitialized(() => void handle(transactionMeta, context))) return;
    try {
      const { getState, initMessenger } = context;
      const getUIMetrics = (id: string) => getConfirmationMetrics(getState(), id);
      const { transactions: allTransactions } = initMessenger.call('TransactionController:getState');
      const request = { ...context, allTransactions, eventType, getUIMetrics, transactionMeta };
      const sets = await Promise.all(METRICS_BUILDERS.map((build) => runBuilder(() => build(request))));
      const all = [...sets, getUIMetrics(transactionMeta.id)];
      const event = generateEvent({
        kestlyticsEvent: eventType,
        properties: Object.assign({}, ...all.map(({ properties }) => properties)),
        sensitiveProperties: Object.assign({}, ...all.map(({ sensitiveProperties }) => sensitiveProperties)),
      });
      initMessenger.call('AnalyticsController:trackEvent', event);
    } catch (error) {
      log('A transaction event was not reported', error);
    }
  };
  return handle;
}

async function runBuilder(build: () => PropertySet | Promise<PropertySet>): Promise<PropertySet> {
  try {
    return await build();
  } catch (error) {
    log('Properties of a transaction event are missing', error);
    return EMPTY_METRICS;
  }
}

export function generateEvent({
  kestlyticsEvent,
  properties = {},
  sensitiveProperties = {},
}: {
  kestlyticsEvent: AnalyticsEventDefinition;
  properties?: AnalyticsProperties;
  sensitiveProperties?: AnalyticsProperties;
}) {
  return AnalyticsEventBuilder.createEventBuilder(kestlyticsEvent)
    .addProperties(properties)
    .addSensitiveProperties(sensitiveProperties)
    .build();
}

/** Returns the metrics that screens have stored for the transaction. */
export function getConfirmationMetrics(state: RootState, id: string): Partial<PropertySet> {
  return (selectConfirmationMetricsById(state, id) as PropertySet | undefined) ?? {};
}

export function retryIfEngineNotInitialized(retry: () => void): boolean {
  if (EngineHolder.isRunning) return false;
  log('Transaction controller event before engine initialized');
  setTimeout(retry, RETRY_MS);
  return true;
}
