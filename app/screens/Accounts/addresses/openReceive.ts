import { formatChainIdToCaip, isNonEvmChainId } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import {
  selectFullAccountGroupName,
  selectInternalAccountsOfGroup,
  selectSelectedAccountGroupId,
} from '~/selectors/accountTreeController';
import { selectEnabledChainIds } from '~/selectors/assets/assetList';
import { selectChainId, selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { AddressListViewedSource } from '../analytics';
import { listGroupAddresses } from './listGroupAddresses';
import { createAddressListNavigationDetails, createShareAddressQRNavigationDetails } from './navigationDetails';

type Navigate = NavigationReference['navigate'];

/** Shows the selected account's QR code, or a list of its addresses where the enabled networks have different ones. */
export function openReceive(navigate: Navigate, state: RootState): void {
  const groupId = selectSelectedAccountGroupId(state);
  if (!groupId) return;
  const chosen = selectEnabledChainIds(state).map((chainId) => formatChainIdToCaip(chainId));
  const chosenAddresses = listGroupAddresses({
    accounts: selectInternalAccountsOfGroup(state)(groupId),
    networks: selectNetworkConfigurationsByCaipChainId(state),
    showsTestNetworks: true,
  }).filter(({ chainId }) => chosen.includes(chainId));
  const ofEvm = chosenAddresses.filter(({ chainId }) => !isNonEvmChainId(chainId));
  // Most payments arrive on EVM networks, and their QR code links to the other addresses.
  const addresses = ofEvm.length > 0 ? ofEvm : chosenAddresses;
  const activeChainId = formatChainIdToCaip(selectChainId(state));
  const first = addresses.find(({ chainId }) => chainId === activeChainId) ?? addresses[0];
  if (first && addresses.every(({ address }) => address === first.address)) {
    navigate(...createShareAddressQRNavigationDetails({ groupId, chainId: first.chainId }));
  } else {
    openReceiveNetworks(navigate, { groupId, name: selectFullAccountGroupName(state, groupId) });
  }
}

/** Opens the list in which the user chooses the network to receive on. */
export function openReceiveNetworks(navigate: Navigate, { groupId, name }: { groupId: string; name?: string }): void {
  const title = `${strings('homepage.actions.receive')} / ${name}`;
  const source = AddressListViewedSource.RECEIVE_BUTTON;
  navigate(...createAddressListNavigationDetails({ groupId, title, source }), { pop: true });
}
