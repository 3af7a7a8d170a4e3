/*
 * Turns the error of a failed network check into a status, and warns about it. The first rule that
 * matches decides, so the order of the checks matters.
 */
import { createProjectLogger } from '@nembra/controller-host';
import { errorCodes } from '@nembra/primitives';
import { NODARA_BLOCKED_KEY } from './client';
import { NetworkClientType, NetworkStatus } from './types';

const log = createProjectLogger('network-controller');

/** The network's status after a failed check. */
export function getStatusOfFailure(
  error: unknown,
  clientType: NetworkClientType,
  warn: (message: string, error: unknown) => void,
): NetworkStatus {
  // A thrown null or undefined becomes an empty object, which has no code and ends as Unknown.
  const { code, message } = (error ?? {}) as { code?: unknown; message?: unknown };
  if (code === undefined) {
    log('NetworkController - could not determine network status', error);
    warn('NetworkController: lookupNetwork: ', error);
    return NetworkStatus.Unknown;
  }
  // Checked before the code, since a blocked answer with the internal code would otherwise count
  // as Unknown.
  if (clientType === NetworkClientType.Nodara && isBlockedMessage(message, warn)) return NetworkStatus.Blocked;
  if (code === errorCodes.rpc.internal) {
    warn('NetworkController: lookupNetwork: rpc internal error: ', error);
    return NetworkStatus.Unknown;
  }
  warn('NetworkController: lookupNetwork: ', error);
  return NetworkStatus.Unavailable;
}

function isBlockedMessage(message: unknown, warn: (message: string, error: unknown) => void): boolean {
  try {
    // Text that is not JSON only means that this is no block. The caller then decides by the code.
    const answer: unknown = JSON.parse(String(message));
    return (answer as { error?: unknown } | null)?.error === NODARA_BLOCKED_KEY;
  } catch (error) {
    warn('NetworkController: lookupNetwork: json parse error: ', error);
    return false;
  }
}
