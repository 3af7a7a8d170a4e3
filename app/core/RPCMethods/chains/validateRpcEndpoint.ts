import { type Hex, isHex, rpcErrors } from '@nembra/primitives';
import { jsonRpcRequest } from '~/util/jsonRpcRequest';

const LONGEST_CHAIN_ID = 66;

/**
 * Resolves if the endpoint serves the given chain. The page learns nothing else from the error: it may have named a
 * host that it cannot read itself.
 */
export async function validateRpcEndpoint(rpcUrl: string, chainId: Hex): Promise<void> {
  let answer: unknown;
  try {
    answer = await jsonRpcRequest(rpcUrl, 'eth_chainId');
  } catch {
    throw rpcErrors.internal({
      message: `Request for method 'eth_chainId on ${rpcUrl} failed`,
      data: { networkErr: 'The endpoint did not answer as a node does.' },
    });
  }
  if (answer !== chainId) {
    throw rpcErrors.invalidParams({
      message: `Chain ID returned by RPC URL ${rpcUrl} does not match ${chainId}`,
      data: { chainId: isHex(answer) && answer.length <= LONGEST_CHAIN_ID ? answer : null },
    });
  }
}
