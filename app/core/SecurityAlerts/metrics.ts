/*
 * Turns a stored verdict into flat analytics properties. The variant for transactions looks up the
 * verdict under the record's own id and passes it to the general one, so a record without a
 * verdict yields an empty object.
 */
import type { Json } from '@nembra/primitives';
import type { SecurityAlertResponse } from '@nembra/transaction-controller';
import { ResultType } from '~/constants/securityAlerts';

type Properties = Record<string, Json | undefined>;

/**
 * Spread after the plain fields, so these entries win: a check in progress reports 'loading'
 * instead of its raw result type.
 */
const PROPERTIES_BY_RESULT: Record<string, Properties> = {
  [ResultType.Malicious]: { ui_customizations: ['flagged_as_malicious'] },
  [ResultType.RequestInProgress]: { ui_customizations: ['security_alert_loading'], security_alert_response: 'loading' },
};

/** Returns the analytics properties of a verdict. */
export function getBlockaidMetricsParams(response?: SecurityAlertResponse): Properties {
  if (!response) return {};
  // A count of 3 for `eth_call` becomes `ppom_eth_call_count: 3`.
  const counts = Object.entries(response.providerRequestsCount ?? {});
  return {
    security_alert_response: response.result_type,
    security_alert_reason: response.reason,
    security_alert_source: response.source,
    ...PROPERTIES_BY_RESULT[response.result_type],
    ...Object.fromEntries(counts.map(([method, count]) => [`ppom_${method}_count`, count])),
  };
}

export function getBlockaidTransactionMetricsParams(record?: {
  id: string;
  securityAlertResponses?: Record<string, SecurityAlertResponse>;
}): Properties {
  return getBlockaidMetricsParams(record?.securityAlertResponses?.[record.id]);
}
