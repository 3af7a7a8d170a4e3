import type { TransactionMeta } from '@nembra/transaction-controller';
import type { EngineMessenger } from '~/core/Engine/types';
import type { RootState } from '~/store/types';
import type { AnalyticsEventDefinition, AnalyticsProperties } from '~/util/analytics/types';

export type MetricsContext = { getState: () => RootState; initMessenger: EngineMessenger };

export type PropertySet = { properties: AnalyticsProperties; sensitiveProperties: AnalyticsProperties };

export type MetricsRequest = MetricsContext & {
  eventType: AnalyticsEventDefinition;
  transactionMeta: TransactionMeta;
  allTransactions: readonly TransactionMeta[];
  getUIMetrics: (transactionId: string) => Partial<PropertySet>;
};

export type MetricsBuilder = (request: MetricsRequest) => PropertySet | Promise<PropertySet>;
