/*
 * Follows changes of the selected chain, adjusting the token filter and, if needed, the enabled
 * networks. The ref makes the first render count as no change, so a saved filter survives the
 * start.
 */
import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectChainId } from '~/selectors/networkController';

/** Sets the token filter to a newly selected network, whose tokens the user expects to see. */
export function useTokenNetworkFilterFollowUp(): void {
  const chainId = useSelector(selectChainId);
  const previous = useRef(chainId);

  useEffect(() => {
    if (chainId === previous.current) return;
    previous.current = chainId;
    const { PreferencesController, NetworkEnablementController } = EngineHolder.context;
    const filter = PreferencesController.state.tokenNetworkFilter;
    // A filter on one network moves along: `{a}` becomes `{b}`. A wider one grows: `{a, c}`
    // becomes `{a, c, b}`.
    const kept = Object.keys(filter).length === 1 ? {} : filter;
    PreferencesController.setTokenNetworkFilter({ ...kept, [chainId]: true });

    const switches = Object.values(NetworkEnablementController.state.enabledNetworkMap).flatMap(Object.values);
    if (!switches.includes(true)) NetworkEnablementController.enableNetwork(chainId);
  }, [chainId]);
}
