import { areAddressesEqual, type Hex, isEthAddress, isSafeChainId, toHex } from '@nembra/primitives';
import { type DeeplinkUrlParams, formattedDeeplinkParsedValue } from '~/core/DeeplinkManager';

const CALL_PARAMETERS = ['function', 'data', 'address', 'uint256'];

export type PaymentRequest = {
  recipient: Hex;
  chainId?: Hex;
  /** The contract of the requested token; undefined for the native coin. */
  token?: Hex;
  /** In the smallest unit, as decimal digits. */
  units?: string;
};

export class PaymentLinkError extends Error {
  override readonly name = 'PaymentLinkError';

  constructor(readonly code: 'unreadable' | 'unknown_function') {
    super(`A payment link is refused: ${code}`);
  }
}

/**
 * Reads `<address>@<chain id>?value=…` and `<token>@<chain id>/transfer?address=…&uint256=…`. Throws for anything it
 * does not understand completely, because half a request may mean another payment.
 */
export function readPaymentLink(actionPath: string, params: DeeplinkUrlParams): PaymentRequest {
  const [path = ''] = actionPath.split('?', 1);
  const [, target, chainId, call] = /^\/(?:pay-)?(\w+)(?:@(\d{1,16}))?(?:\/(\w*))?$/i.exec(path) ?? [];
  if (!isEthAddress(target) || (chainId && !isSafeChainId(chainId))) throw new PaymentLinkError('unreadable');
  const network = chainId ? { chainId: toHex(chainId) } : undefined;
  if (!call) {
    // A call without its function name would send coins to the contract itself.
    if (CALL_PARAMETERS.some((name) => params[name] !== undefined)) throw new PaymentLinkError('unknown_function');
    return { recipient: target, ...network, ...readUnits(params.value) };
  }
  if (call !== 'transfer') throw new PaymentLinkError('unknown_function');
  const { address, uint256, value } = params;
  // Coins or tokens sent to a token's own contract are lost.
  if (!isEthAddress(address) || areAddressesEqual(address, target) || value !== undefined) {
    throw new PaymentLinkError('unreadable');
  }
  return { recipient: address, token: target, ...network, ...readUnits(uint256) };
}

function readUnits(amount: unknown): { units?: string } {
  if (amount === undefined) return {};
  try {
    // Query parsing turns the plus sign of "1e+18" into a blank.
    if (typeof amount === 'string') return { units: formattedDeeplinkParsedValue(amount.replace(' ', '+')) };
  } catch {
    // The error is thrown below, as for a repeated parameter.
  }
  throw new PaymentLinkError('unreadable');
}
