import { BrokenCircuitError, HttpError, RequestTimeoutError } from '@nembra/controller-host';
import { RpcEndpointError } from '@nembra/network-controller';
import { rpcErrors } from '@nembra/primitives';

const NAMES_A_HOST = [BrokenCircuitError, HttpError, RequestTimeoutError, RpcEndpointError];

/** The node may be the user's own, and pages must not learn its address. */
export function hideEndpoint(error: unknown): unknown {
  const namesHost = NAMES_A_HOST.some((kind) => error instanceof kind);
  return namesHost ? rpcErrors.internal('The network did not answer.') : error;
}
