import { ActionListItem, type BottomSheetRef, type IconName } from '@nembra/design-system';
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
import { MoreTokenActionsMenuTestIds as ids } from '../testIds';
import { TokenDetailsAction } from '../tracking';
import type { Token } from '../useToken';
import { getTokenExplorerUrl } from './getTokenExplorerUrl';
import { hideToken } from './hideToken';

export type MoreTokenAction = { type: string; label: string; iconName: IconName; testID: string; onPress: () => void };

/** What is done with a token more rarely. The sheet closes before an item acts. */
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

/** The items of the menu that apply to a token. */
export function useMoreTokenActions({
  asset,
  isListed,
  onActionTapped,
}: {
  asset: Token;
  isListed: boolean;
  onActionTapped?: (action: TokenDetailsAction) => void;
}): MoreTokenAction[] {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const url = getTokenExplorerUrl(asset, useSelector(selectEvmNetworkConfigurationsByChainId));
  const items: MoreTokenAction[] = [];

  if (url) {
    items.push({
      type: 'view-explorer',
      label: strings('asset_details.options.view_on_block'),
      iconName: 'Export',
      testID: ids.VIEW_EXPLORER,
      onPress() {
        onActionTapped?.(TokenDetailsAction.ViewOnExplorer);
        navigate(...createWebviewNavDetails({ url, title: hostnameOf(url) }));
      },
    });
  }
  if (isListed && !asset.isNative && !isKusdToken(asset.address)) {
    const onConfirm = () => {
      const home = { screen: RouteNames.WALLET.HOME, params: { screen: RouteNames.WALLET_VIEW } };
      navigate(RouteNames.HOME_TABS, home, { pop: true });
      void hideToken(asset, store.getState());
    };
    items.push({
      type: 'remove-token',
      label: strings('asset_details.options.remove_token'),
      iconName: 'Trash',
      testID: ids.REMOVE_TOKEN,
      onPress() {
        onActionTapped?.(TokenDetailsAction.RemoveToken);
        navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: 'AssetHideConfirmation', params: { onConfirm } });
      },
    });
  }
  return items;
}
