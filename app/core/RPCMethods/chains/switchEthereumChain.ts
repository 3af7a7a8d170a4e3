import { isObject, JsonRpcError, rpcErrors } from '@nembra/primitives';
import { type ChainMethodRequest, moveTo } from './addEthereumChain';
import { validateChainId } from './validateAddEthereumChainParams';

/** The error code of EIP-3326 for an unknown chain. Pages then offer the network with "wallet_addEthereumChain". */
const UNRECOGNIZED_CHAIN = 4902;

export async function switchEthereumChain({ params, hooks, ...request }: ChainMethodRequest): Promise<null> {
  const [record] = Array.isArray(params) ? params : [];
  if (!isObject(record) || Array.isArray(record)) {
    throw rpcErrors.invalidParams(`Expected single, object parameter. Received:\n${JSON.stringify(params)}`);
  }
  const unexpected = Object.keys(record).filter((key) => key !== 'chainId');
  if (unexpected.length > 0) {
    throw rpcErrors.invalidParams(
      `Received unexpected keys on object parameter. Unsupported keys:\n${unexpected.join()}`,
    );
  }
  const chainId = validateChainId(record.chainId);
  const configuration = hooks.getNetworkConfigurationByChainId(chainId);
  if (!configuration) {
    throw new JsonRpcError(
      UNRECOGNIZED_CHAIN,
      `Unrecognized chain ID "${chainId}". Try adding the chain using wallet_addEthereumChain first.`,
    );
  }
  await moveTo(configuration, { ...request, hooks, autoApprove: false });
  return null;
}
