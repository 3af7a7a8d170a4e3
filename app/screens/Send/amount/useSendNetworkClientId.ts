import { useMemo } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { useSendContext, useSendType } from '../SendContext';

/** The network client id of the send. Empty on non-EVM chains, and on a network that the wallet does not have. */
export function useSendNetworkClientId(): string {
  const { chainId } = useSendContext();
  const { isNonEvmSendType } = useSendType();
  return useMemo(() => {
    if (isNonEvmSendType || !chainId) return '';
    try {
      return EngineHolder.context.NetworkController.findNetworkClientIdByChainId(chainId);
    } catch {
      return '';
    }
  }, [chainId, isNonEvmSendType]);
}
