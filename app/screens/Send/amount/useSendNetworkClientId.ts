import { useMemo } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { useSendContext, useSendType } from '../SendContext';

/** Empty where the send has none: on other chains than EVM ones, and on a network that the wallet does not have. */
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
