import type { SecurityAlertResponse } from '@nembra/transaction-controller';
import { base64urlnopad } from '@scure/base';
import { deflateSync } from 'fflate';
import { HelpLinks } from '~/constants/urls';
import type { SecurityAlertRequest } from '~/core/SecurityAlerts';
import { withoutChannelPrefix } from '~/util/origins';

/**
 * The address for reporting a wrong verdict, with the data needed to review it. Undefined when the checked request is
 * not known.
 */
export function getReportUrl(response: SecurityAlertResponse, networkName: string): string | undefined {
  const request = response.req as SecurityAlertRequest | undefined;
  if (!request || !response.chainId) return undefined;
  const report = {
    domain: request.origin && withoutChannelPrefix(request.origin),
    jsonRpcMethod: request.method,
    jsonRpcParams: JSON.stringify(request.params),
    blockNumber: response.block,
    chain: networkName,
    classification: response.reason,
    resultType: response.result_type,
    reproduce: JSON.stringify(response.features),
  };
  const packed = deflateSync(new TextEncoder().encode(JSON.stringify(report)));
  return `${HelpLinks.REPORT_VERDICT}?data=${base64urlnopad.encode(packed)}`;
}
