import { type Hex, type Json, rpcErrors, toErrorMessage } from '@nembra/primitives';
import { jsonRpcRequest } from '~/util/jsonRpcRequest';

/** Settles when the endpoint serves the chain that it is said to serve. */
export async function validateRpcEndpoint(rpcUrl: string, chainId: Hex): Promise<void> {
  let answer: unknown;
  try {
    answer = await jsonRpcRequest(rpcUrl, 'eth_chainId');
  } catch (error) {
    throw rpcErrors.internal({
      message: `Request for method 'eth_chainId on ${rpcUrl} failed`,
      data: { networkErr: toErrorMessage(error) },
    });
  }
  if (answer !== chainId) {
    throw rpcErrors.invalidParams({
      message: `Chain ID returned by RPC URL ${rpcUrl} does not match ${chainId}`,
      data: { chainId: answer as Json },
    });
  }
}
