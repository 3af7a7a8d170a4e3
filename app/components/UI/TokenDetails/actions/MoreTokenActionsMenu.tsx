import { ActionListItem, type BottomSheetRef } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useSelector, useStore } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { isKusdToken } from '~/util/assets';
import { hostnameOf } from '~/util/networks';
import { openTable } from '~/util/tables';
import type { TokenMenuItem, TokenPage } from '../tables';
import { MoreTokenActionsMenuTestIds as ids } from '../testIds';
import { TokenDetailsAction } from '../tracking';
import { getTokenExplorerUrl } from './getTokenExplorerUrl';
import { hideToken } from './hideToken';
import type { FooterButton } from './TokenDetailsActions';

export type MoreTokenAction = TokenMenuItem & { type: string };

const table = openTable('tokenPage', 'menuItems', {
  viewExplorer: () => useExplorerItem,
  removeToken: () => useRemoveItem,
});

/** The token's less common actions. The sheet closes before an item runs. */
export function MoreTokenActionsMenu({ items, onClose }: { items: MoreTokenAction[]; onClose: () => void }) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={strings('asset_overview.more_button')} onClose={onClose}>
      {items.map(({ type, onPress, ...item }) => (
        <ActionListItem key={type} {...item} onPress={() => sheet.current?.onCloseBottomSheet(onPress)} />
      ))}
    </TitledSheet>
  );
}

/** The menu items that apply to a token, after the buttons that did not fit in the footer. */
export function useMoreTokenActions(page: TokenPage, hiddenButtons: FooterButton[]): MoreTokenAction[] {
  const buttons = hiddenButtons.flatMap(({ key, label, iconName, onPress }) =>
    onPress ? { type: key, label, iconName, onPress, testID: `more-actions-${key}` } : [],
  );
  const items = table.lines().flatMap(([type, readItem]) => {
    const item = readItem(page);
    return item ? [{ type, ...item }] : [];
  });
  return [...buttons, ...items];
}

function useExplorerItem({ token, track }: TokenPage): TokenMenuItem | undefined {
  const { navigate } = useNavigation<NavigationReference>();
  const url = getTokenExplorerUrl(token, useSelector(selectEvmNetworkConfigurationsByChainId));
  if (!url) return undefined;
  return {
    label: strings('asset_details.options.view_on_block'),
    iconName: 'Export',
    testID: ids.VIEW_EXPLORER,
    onPress() {
      track(TokenDetailsAction.ViewOnExplorer);
      navigate(...createWebviewNavDetails({ url, title: hostnameOf(url) }));
    },
  };
}

function useRemoveItem({ token, balance, track }: TokenPage): TokenMenuItem | undefined {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  if (!balance.isListed || token.isNative || isKusdToken(token.address)) return undefined;
  const onConfirm = () => {
    const home = { screen: RouteNames.WALLET.HOME, params: { screen: RouteNames.WALLET_VIEW } };
    navigate(RouteNames.HOME_TABS, home, { pop: true });
    void hideToken(token, store.getState());
  };
  return {
    label: strings('asset_details.options.remove_token'),
    iconName: 'Trash',
    testID: ids.REMOVE_TOKEN,
    onPress() {
      track(TokenDetailsAction.RemoveToken);
      navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: 'AssetHideConfirmation', params: { onConfirm } });
    },
  };
}
