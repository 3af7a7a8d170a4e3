/*
 * Sends one cheap request to the node provider when the selected network changes, and keeps the
 * answer in the store, where the offline screen reads it. A refusal also opens that screen,
 * without `autoDismissOnReconnect`, so that it shows the blocked text.
 */
import { NODARA_BLOCKED_MESSAGE, query } from '@nembra/network-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setNodaraAvailabilityBlocked, setNodaraAvailabilityNotBlocked } from '~/actions/nodaraAvailability';
import { EngineHolder } from '~/core/Engine/holder';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectNetworkClientId, selectProviderType } from '~/selectors/networkController';
import { getGlobalEthQuery } from '~/util/networks';

/** Checks, for each selected network, whether the node provider serves the user's region. */
export function useNodeAvailabilityCheck(): void {
  const { navigate } = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const networkClientId = useSelector(selectNetworkClientId);
  const isOwnNode = useSelector(selectProviderType) === 'rpc';

  useEffect(() => {
    if (!networkClientId) return;
    let isCurrent = true;
    // The user's own node does not depend on the provider, so it counts as served without a
    // request, which also lifts an earlier block.
    (isOwnNode ? Promise.resolve('served') : askProvider()).then((answer) => {
      // An answer for a network that is no longer selected is dropped, and an unclear one leaves
      // the stored state as it was.
      if (!isCurrent || answer === 'unknown') return;
      dispatch(answer === 'refused' ? setNodaraAvailabilityBlocked() : setNodaraAvailabilityNotBlocked());
      if (answer === 'refused' && EngineHolder.isUnlocked) navigate('OfflineModeView');
    });
    return () => {
      isCurrent = false;
    };
  }, [networkClientId, isOwnNode, dispatch, navigate]);
}

async function askProvider(): Promise<'served' | 'refused' | 'unknown'> {
  try {
    await query(getGlobalEthQuery(), 'eth_blockNumber');
    return 'served';
  } catch (error) {
    // Only the provider's exact message means a refusal; a timeout, for example, says nothing
    // about the region.
    return error instanceof Error && error.message === NODARA_BLOCKED_MESSAGE ? 'refused' : 'unknown';
  }
}
