import { isObject, tryParseJson } from '@nembra/primitives';
import { DevLogger } from '~/util/logger';

export type RpcRequest = { id?: unknown; method: string; params?: unknown; [member: string]: unknown };

const RPC_METHODS = {
  PERSONAL_SIGN: 'personal_sign',
  ETH_SENDTRANSACTION: 'eth_sendTransaction',
  ETH_SIGNTYPEDEATA: 'eth_signTypedData',
  ETH_SIGNTYPEDEATAV3: 'eth_signTypedData_v3',
  ETH_SIGNTYPEDEATAV4: 'eth_signTypedData_v4',
} as const;
const is = (method: string, name: string) => method.toLowerCase() === name.toLowerCase();

type Rewriting = { rpc: RpcRequest; accountAddress: string; selectedChainId: string };

/**
 * Fills the account and the network into a request that an app has written before it knew them. Changes the object in
 * place and returns it.
 */
export function overwriteRPCWith({ rpc, accountAddress, selectedChainId }: Rewriting): RpcRequest {
  const { method } = rpc;
  const [first, second] = Array.isArray(rpc.params) ? rpc.params : [];
  DevLogger.log(`overwriteRPCWith:: method=${method}`);
  if (is(method, RPC_METHODS.PERSONAL_SIGN)) rpc.params = [first, accountAddress];
  else if (is(method, RPC_METHODS.ETH_SENDTRANSACTION)) {
    rpc.params = [{ ...(isObject(first) && first), from: accountAddress }];
  } else if (is(method, RPC_METHODS.ETH_SIGNTYPEDEATA)) {
    rpc.params = [accountAddress, withChain(second, selectedChainId)];
  } else if (is(method, RPC_METHODS.ETH_SIGNTYPEDEATAV3) || is(method, RPC_METHODS.ETH_SIGNTYPEDEATAV4)) {
    rpc.params = [accountAddress, JSON.stringify(withChain(second, selectedChainId))];
  } else DevLogger.log(`overwriteRPCWith:: method=${method} not handled`);
  return rpc;
}

/** Typed data is often passed as JSON text. Without a domain there is no chain id to set. */
function withChain(data: unknown, chainId: string): unknown {
  const typedData = typeof data === 'string' ? (tryParseJson(data) ?? data) : data;
  if (!isObject(typedData) || !isObject(typedData.domain)) return typedData;
  return { ...typedData, domain: { ...typedData.domain, chainId } };
}
