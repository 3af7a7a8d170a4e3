import { areAddressesEqual, type Hex, type Json } from '@nembra/primitives';
import type { SecurityAlertResponse } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { crypto } from '~/platform/crypto';
import { AppLogger } from '~/util/logger';
import { dispatchSecurityAlertResponse } from './dispatchSecurityAlertResponse';
import {
  getTransactionParams,
  isTransactionRequest,
  normalizeRequest,
  normalizeTransactionRequest,
} from './normalizeRequest';
import { FAILED_RESULT, IN_PROGRESS_RESULT } from './results';
import type { ScreenedTransaction, ScreeningOptions, SecurityAlertRequest } from './types';
import { log, validateWithAPI } from './validateWithAPI';

const SCREENED_METHODS = [
  'eth_sendTransaction',
  'personal_sign',
  'eth_signTypedData',
  'eth_signTypedData_v1',
  'eth_signTypedData_v3',
  'eth_signTypedData_v4',
];

/** The Confirm button waits this long for a verdict. A later one is still shown. */
const PATIENCE_MS = 5_000;

// An edited transaction is checked again: a late "harmless" for its earlier form must not replace the new verdict.
const newestScreenings = new Map<string, symbol>();

/**
 * Starts the check of a request that has no record yet, and returns the request with the key of its verdict. Pass that
 * on to the signature controller, or add a transaction with `securityAlertResponse: { securityAlertId }`.
 */
export function startScreening<Request extends SecurityAlertRequest>(
  request: Request,
  transactionMeta?: Omit<ScreenedTransaction, 'id'>,
): Request & { securityAlertId: string } {
  const securityAlertId = crypto.randomUuid();
  void validateRequest(request, { transactionMeta, securityAlertId });
  return { ...request, securityAlertId };
}

/** Checks a request for known fraud while its confirmation is open. Only the Confirm button waits for it. */
export async function validateRequest(
  request: SecurityAlertRequest,
  { transactionMeta, securityAlertId }: ScreeningOptions,
): Promise<void> {
  if (!isBlockaidPreferenceEnabled() || !SCREENED_METHODS.includes(request.method)) return;
  if (isTransactionRequest(request) && isBetweenOwnAccounts(request)) return;
  const transactionId = transactionMeta?.id;
  const key = transactionId ?? securityAlertId;
  if (!key) return;

  const screening = Symbol(key);
  newestScreenings.set(key, screening);
  const isNewest = () => newestScreenings.get(key) === screening;
  const patience = setTimeout(() => {
    if (isNewest()) dispatchSecurityAlertResponse(request, FAILED_RESULT, transactionId, { securityAlertId });
  }, PATIENCE_MS);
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
  clearTimeout(patience);
  if (!isNewest()) return;
  newestScreenings.delete(key);
  dispatchSecurityAlertResponse(request, result, transactionId, { updateControllerState: true, securityAlertId });
}

export function isBlockaidPreferenceEnabled(): boolean {
  return EngineHolder.context.PreferencesController.state.securityAlertsEnabled;
}

export async function isBlockaidFeatureEnabled(): Promise<boolean> {
  return isBlockaidPreferenceEnabled();
}

function findChainId(request: SecurityAlertRequest, transactionMeta: ScreenedTransaction | undefined): Hex {
  if (transactionMeta?.chainId) return transactionMeta.chainId;
  const { NetworkController } = EngineHolder.context;
  const networkClientId =
    transactionMeta?.networkClientId ?? request.networkClientId ?? NetworkController.state.selectedNetworkClientId;
  return NetworkController.getNetworkClientById(networkClientId).configuration.chainId;
}

/**
 * Whether the payment goes to another account of this wallet. A call to the sender itself does not count: on an
 * upgraded account it can do anything.
 */
function isBetweenOwnAccounts(request: SecurityAlertRequest): boolean {
  const { from, to } = getTransactionParams(request);
  if (typeof from !== 'string' || typeof to !== 'string' || areAddressesEqual(from, to)) return false;
  return EngineHolder.context.AccountsController.listAccounts().some(({ address }) => areAddressesEqual(address, to));
}

// The store freezes the object, and the caller still uses the original.
const toJson = (request: SecurityAlertRequest): Json => JSON.parse(JSON.stringify(request));
