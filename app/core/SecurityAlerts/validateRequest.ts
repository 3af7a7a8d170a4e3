import { areAddressesEqual, type Hex, type Json } from '@nembra/primitives';
import type { SecurityAlertResponse } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { dispatchSecurityAlertResponse, getResultKey } from './dispatchSecurityAlertResponse';
import {
  getTransactionParams,
  isTransactionRequest,
  normalizeRequest,
  normalizeTransactionRequest,
} from './normalizeRequest';
import { FAILED_RESULT, IN_PROGRESS_RESULT } from './results';
import type { ScreeningOptions, SecurityAlertRequest } from './types';
import { log, validateWithAPI } from './validateWithAPI';

const SCREENED_METHODS = [
  'eth_sendTransaction',
  'personal_sign',
  'eth_signTypedData',
  'eth_signTypedData_v1',
  'eth_signTypedData_v3',
  'eth_signTypedData_v4',
];

// Pages use an id again: a slow "harmless" of an earlier request must not replace the verdict on the one that is shown.
const newestScreenings = new Map<string, symbol>();

/** Has a request checked for known theft, beside its confirmation. Nobody needs to wait for it. */
export async function validateRequest(
  request: SecurityAlertRequest,
  { transactionMeta, securityAlertId }: ScreeningOptions = {},
): Promise<void> {
  if (!isBlockaidPreferenceEnabled() || !SCREENED_METHODS.includes(request.method)) return;
  if (isTransactionRequest(request) && isBetweenOwnAccounts(request)) return;
  const transactionId = transactionMeta?.id;
  const key = getResultKey(request, { transactionId, securityAlertId });
  if (!key) return;

  const screening = Symbol(key);
  newestScreenings.set(key, screening);
  let result: SecurityAlertResponse = FAILED_RESULT;
  try {
    const chainId = findChainId(request, transactionMeta);
    dispatchSecurityAlertResponse(request, IN_PROGRESS_RESULT, transactionId, { securityAlertId });
    const req = normalizeTransactionRequest(request, transactionMeta);
    const normalized = normalizeRequest(req);
    log('Normalized request', normalized);
    result = { ...(await validateWithAPI(chainId, normalized)), req: toJson(req), chainId };
  } catch (error) {
    AppLogger.log(`Error validating JSON RPC using PPOM: ${error}`);
  }
  if (newestScreenings.get(key) !== screening) return;
  newestScreenings.delete(key);
  dispatchSecurityAlertResponse(request, result, transactionId, { updateControllerState: true, securityAlertId });
}

export function isBlockaidPreferenceEnabled(): boolean {
  return EngineHolder.context.PreferencesController.state.securityAlertsEnabled;
}

export async function isBlockaidFeatureEnabled(): Promise<boolean> {
  return isBlockaidPreferenceEnabled();
}

function findChainId(request: SecurityAlertRequest, transactionMeta: ScreeningOptions['transactionMeta']): Hex {
  if (transactionMeta?.chainId) return transactionMeta.chainId;
  const { NetworkController } = EngineHolder.context;
  const networkClientId =
    transactionMeta?.networkClientId ?? request.networkClientId ?? NetworkController.state.selectedNetworkClientId;
  return NetworkController.getNetworkClientById(networkClientId).configuration.chainId;
}

/** A call to the sender itself is none: an upgraded account can be told anything that way, however it is spelt. */
function isBetweenOwnAccounts(request: SecurityAlertRequest): boolean {
  const { from, to } = getTransactionParams(request);
  if (typeof from !== 'string' || typeof to !== 'string' || areAddressesEqual(from, to)) return false;
  return EngineHolder.context.AccountsController.listAccounts().some(({ address }) => areAddressesEqual(address, to));
}

// The store freezes what it is given, and the request is still its caller's.
const toJson = (request: SecurityAlertRequest): Json => JSON.parse(JSON.stringify(request));
