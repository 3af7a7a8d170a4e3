/*
 * Gives a screen the handler for its explorer link, or undefined when the feature flag is off or
 * the chain id or hash is missing. The hooks run before that check, because React needs the same
 * hooks on each render. The handler works out the address only when it is called, then navigates
 * to the web page screen.
 */
import { useNavigation } from '@react-navigation/native';
import { useSelector, useStore } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectMoneyEnableActivityDetailsBlockexplorerLinkFlag } from '~/selectors/featureFlagController/money';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { findBlockExplorerUrlForChain, getBlockExplorerTxUrl } from '~/util/networks';

const OF_OWN_NODE = 'rpc';

/** Opens the transaction in its network's block explorer. Undefined when there is no transaction or no explorer. */
export function useOpenTxOnExplorer(chainId: string | undefined, txHash: string | undefined): (() => void) | undefined {
  const { navigate } = useNavigation<NavigationReference>();
  const { getState } = useStore<RootState>();
  const isOffered = useSelector(selectMoneyEnableActivityDetailsBlockexplorerLinkFlag);
  if (!isOffered || !chainId || !txHash) return undefined;
  return () => {
    // Read from the store at the press, so the handler sees the current networks and the component
    // does not render again when they change.
    const explorer = findBlockExplorerUrlForChain(chainId, selectEvmNetworkConfigurationsByChainId(getState()));
    const { url, title } = getBlockExplorerTxUrl(OF_OWN_NODE, txHash, explorer?.replace(/\/$/, ''));
    if (url) navigate(...createWebviewNavDetails({ url, title: title ?? '' }));
  };
}
