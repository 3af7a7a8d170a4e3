/*
 * Turns the security service's response into a list of at most one alert. The result type picks
 * the severity from a table, while the reason picks the title and, with the amount at risk, the
 * description. No response, or a result type that the table lacks, gives an empty list.
 */
import { Reason, ResultType } from '~/constants/securityAlerts';
import { type Alert, AlertKeys, Severity } from '../types';
import { BlockaidAlertContent } from './BlockaidAlertContent';
import { getBlockaidBannerDescription, getBlockaidBannerTitle } from './texts';
import { useAmountAtRisk } from './useAmountAtRisk';
import { useSecurityAlertResponse } from './useSecurityAlertResponse';

const SEVERITIES: Record<string, Severity> = {
  [ResultType.Malicious]: Severity.Danger,
  [ResultType.Warning]: Severity.Warning,
  [ResultType.Failed]: Severity.Warning,
  [ResultType.RequestInProgress]: Severity.Info,
};

/** The verdict on the request as an alert. It never blocks, because the service can be wrong. */
export function useSecurityVerdictAlerts(): Alert[] {
  const { securityAlertResponse: response } = useSecurityAlertResponse();
  const hasFailed = response?.result_type === ResultType.Failed;
  // A failed check gets its own reason whatever the response says, and a response without a reason
  // counts as `other`.
  const reason = hasFailed ? Reason.failed : (response?.reason ?? Reason.other);
  const amount = useAmountAtRisk(reason);
  const severity = response && SEVERITIES[response.result_type];
  if (!severity) return [];
  const message = getBlockaidBannerDescription(reason, amount);
  // A failed or unfinished check has no finding to explain, so only Malicious and Warning results
  // get the richer content.
  const isVerdict = !hasFailed && severity !== Severity.Info;
  return [
    {
      key: AlertKeys.Blockaid,
      severity,
      title: getBlockaidBannerTitle(reason),
      message,
      content: isVerdict ? <BlockaidAlertContent message={message} response={response} /> : undefined,
    },
  ];
}
