import { type ActivityItem, getLocalGroup } from '@nembra/activity-formatting';
import { isNonEvmChainId } from '@nembra/primitives';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { ActivityDetailsParams } from '../navigation';

const { BRIDGE, MODAL, SHEET } = RouteNames;

/** Opens an item's details in the older layout: a screen for a trade, and a sheet for everything else. */
export function openOlderDetails(
  navigate: NavigationReference['navigate'],
  item: ActivityItem,
  params: ActivityDetailsParams,
): void {
  const { id, hash } = getLocalGroup(item)?.primaryTransaction ?? {};
  if (id && (item.type === 'bridge' || item.type === 'swap')) {
    navigate(BRIDGE.ROOT, { screen: BRIDGE.BRIDGE_TRANSACTION_DETAILS, params: { evmTxMeta: { id, hash } } });
    return;
  }
  const screen = isNonEvmChainId(item.chainId) ? SHEET.MULTICHAIN_TRANSACTION_DETAILS : SHEET.TRANSACTION_DETAILS;
  navigate(MODAL.ROOT_MODAL_FLOW, { screen, params });
}
