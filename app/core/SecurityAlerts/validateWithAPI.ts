/*
 * Asks the security alerts service for a verdict on a request. The inner function sends it and
 * throws if the status or the body is not acceptable; the outer one logs such an error and returns
 * the failed result instead. Callers thus get a result with its source in both cases.
 */
import { createProjectLogger, fetchAndRead } from '@nembra/controller-host';
import type { SecurityAlertResponse } from '@nembra/transaction-controller';
import * as v from 'valibot';
import { Reason, ResultType, SecurityAlertSource } from '~/constants/securityAlerts';
import { buildSettings } from '~/platform/build-settings';
import { AppLogger } from '~/util/logger';
import { FAILED_RESULT } from './results';
import type { SecurityAlertRequest } from './types';

export const log = createProjectLogger('security-alerts');

/**
 * Longer than the five seconds that the confirmation waits, so a slow verdict can still replace
 * the failed result shown by then.
 */
const TIMEOUT_MS = 10_000;

// An unknown verdict must not be treated as harmless.
const VerdictSchema = v.looseObject({
  result_type: v.picklist([ResultType.Benign, ResultType.Warning, ResultType.Malicious, ResultType.Failed]),
  reason: v.fallback(v.string(), Reason.other),
  providerRequestsCount: v.fallback(v.optional(v.record(v.string(), v.number())), undefined),
});

/** Returns the service's verdict, or the result for a failed check. */
export async function validateWithAPI(chainId: string, request: SecurityAlertRequest): Promise<SecurityAlertResponse> {
  log('Validating with API', { chainId, request });
  try {
    // The source comes last and so replaces any that the service sent.
    return { ...(await validateWithSecurityAlertsAPI(chainId, request)), source: SecurityAlertSource.API };
  } catch (error) {
    AppLogger.log(`Error validating request with security alerts API: ${error}`);
    return { ...FAILED_RESULT, source: SecurityAlertSource.API };
  }
}

async function validateWithSecurityAlertsAPI(
  chainId: string,
  request: SecurityAlertRequest,
): Promise<SecurityAlertResponse> {
  const body = await fetchAndRead(
    `${buildSettings.securityAlertsUrl}/validate/${chainId}`,
    {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(request),
      timeoutMs: TIMEOUT_MS,
    },
    async (response) => {
      if (!response.ok) throw new Error(`Security alerts API request failed with status: ${response.status}`);
      return response.json();
    },
  );
  // An unlisted `result_type` throws here, while a `reason` that is not a string becomes
  // `Reason.other`. Fields unknown to the schema are kept.
  return v.parse(VerdictSchema, body) as SecurityAlertResponse;
}
