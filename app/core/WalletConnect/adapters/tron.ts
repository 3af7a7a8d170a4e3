import { isObject, providerErrors, rpcErrors, TrxScope } from '@nembra/primitives';
import { utf8ToBytes } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import { createMoxelCaller } from './createMoxelCaller';
import type { ChainAdapter } from './types';

type Params = { address: string; message?: string; transaction?: unknown };
type MoxelRequest = { method: string; params: object };

const METHODS = { signMessage: 'tron_signMessage', signTransaction: 'tron_signTransaction' } as const;

export const tronAdapter: ChainAdapter = {
  namespace: 'tron',
  methods: Object.values(METHODS),
  redirectMethods: Object.values(METHODS),
  // Some dapps write the chain's id in hex.
  normalizeCaipChainIdInbound: (id) => Object.values(TrxScope).find((scope) => sameReference(scope, id)) ?? id,
  async handleRequest({ method, params, ...rest }) {
    const [given] = Array.isArray(params) ? params : [params];
    if (!isObject(given) || typeof given.address !== 'string') throw rpcErrors.invalidParams('Expected an address.');
    const { address } = given;
    if (!rest.connectedAddresses.some((id) => id.split(':').at(-1) === address)) throw providerErrors.unauthorized();
    const sign = createMoxelCaller();
    const request = { params: given as Params };
    if (method === METHODS.signMessage) {
      return mapSignMessageResponse(await sign({ ...rest, request: mapSignMessageRequest(request) }));
    }
    if (method === METHODS.signTransaction) {
      const result = await sign({ ...rest, request: mapSignTransactionRequest(request) });
      return mapSignTransactionResponse({ params: request.params, result: result as { signature: string } });
    }
    throw rpcErrors.methodNotFound();
  },
};

export function mapSignMessageRequest({ params: { address, message } }: { params: Params }): MoxelRequest {
  if (typeof message !== 'string') throw rpcErrors.invalidParams('Expected a message.');
  return { method: 'signMessage', params: { address, message: base64.encode(utf8ToBytes(message)) } };
}

export const mapSignMessageResponse = (result: unknown): unknown => result;

export function mapSignTransactionRequest({ params: { address, transaction } }: { params: Params }): MoxelRequest {
  const rawDataHex = extractTronRawDataHex(transaction);
  const type = extractTronType(transaction);
  return {
    method: 'signTransaction',
    params: { address, transaction: { ...(rawDataHex && { rawDataHex }), ...(type && { type }) } },
  };
}

/** Returns the dapp's own transaction with the signature. */
export function mapSignTransactionResponse({
  params: { transaction },
  result,
}: {
  params: Pick<Params, 'transaction'>;
  result: { signature: string };
}): object {
  const inner = isObject(transaction) && isObject(transaction.transaction) ? transaction.transaction : transaction;
  return { ...(inner as object), signature: [result.signature] };
}

export const extractTronRawDataHex = (transaction: unknown): string | undefined =>
  findInside(transaction, ({ raw_data_hex: hex }) => (typeof hex === 'string' ? hex : undefined));

export const extractTronType = (transaction: unknown): string | undefined =>
  findInside(transaction, ({ raw_data: data }) => {
    const [contract] = isObject(data) && Array.isArray(data.contract) ? data.contract : [];
    return isObject(contract) && typeof contract.type === 'string' ? contract.type || undefined : undefined;
  });

/** Dapps wrap a transaction once or twice. The limit stops an endless nesting. */
const MOST_WRAPPERS = 10;

function findInside(
  value: unknown,
  read: (transaction: Record<string, unknown>) => string | undefined,
): string | undefined {
  let current = value;
  for (let depth = 0; depth < MOST_WRAPPERS && isObject(current); depth += 1) {
    const transaction = current as Record<string, unknown>;
    const found = read(transaction);
    if (found !== undefined) return found;
    current = transaction.transaction;
  }
  return undefined;
}

function sameReference(scope: string, id: string): boolean {
  const [, known] = scope.split(':');
  const [namespace, given] = id.split(':');
  return namespace === 'tron' && /^0x[0-9a-f]+$/i.test(given ?? '') && Number(given) === Number(known);
}
