import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectChainId } from '~/selectors/networkController';

/** Whoever selects a network expects to see its tokens. */
export function useTokenNetworkFilterFollowUp(): void {
  const chainId = useSelector(selectChainId);
  const previous = useRef(chainId);

  useEffect(() => {
    if (chainId === previous.current) return;
    previous.current = chainId;
    const { PreferencesController, NetworkEnablementController } = EngineHolder.context;
    const filter = PreferencesController.state.tokenNetworkFilter;
    const kept = Object.keys(filter).length === 1 ? {} : filter;
    PreferencesController.setTokenNetworkFilter({ ...kept, [chainId]: true });

    const switches = Object.values(NetworkEnablementController.state.enabledNetworkMap).flatMap(Object.values);
    if (!switches.includes(true)) NetworkEnablementController.enableNetwork(chainId);
  }, [chainId]);
}
