/*
 * Shows a sheet with one row for all networks and one for each ranked network. The `filterTarget`
 * param decides which filter the sheet reads and writes: the orders filter in Redux, or the module
 * store that the token selector subscribes to. A press writes the filter and then closes the
 * sheet, so the caller gets the choice from the store and not from a navigation result.
 */
import { AvatarNetwork, type BottomSheetRef, ListItem } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setOrdersNetworkFilter } from '~/actions/bridge';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { selectOrdersNetworkFilter } from '~/selectors/bridge';
import { getNetworkBadgeSource } from '~/util/assets';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { BridgeTokenSelectorSelectorsIDs as IDs } from '../testIds';
import { selectorNetwork, useSelectorNetwork } from './selectorNetwork';
import { useNetworkRanking } from './useNetworkRanking';

type NetworkListParams = {
  /**
   * Passed on to the ranking selector to determine which networks appear.
   */
  enabledChainIds?: string[];
  /** The list that the selected network filters. */
  filterTarget?: 'tokenSelector' | 'orders';
};

/** All networks on which the user can trade. */
export function NetworkListModal() {
  const navigation = useNavigation();
  const dispatch = useDispatch();
  const { enabledChainIds, filterTarget = 'tokenSelector' } = useParams<NetworkListParams>();
  const ranking = useNetworkRanking(enabledChainIds);
  const ofOrders = useSelector(selectOrdersNetworkFilter);
  const ofSelector = useSelectorNetwork();
  // Both filters are read above in every case, because hooks may not be called conditionally.
  const selected = filterTarget === 'orders' ? ofOrders : ofSelector;
  const sheet = useRef<BottomSheetRef>(null);

  // `undefined` stands for all networks, which is also why the first row is marked when nothing is
  // selected.
  const choose = (chainId: string | undefined) => {
    if (filterTarget === 'orders') dispatch(setOrdersNetworkFilter(chainId));
    else selectorNetwork.set(chainId);
    // Closing goes through the sheet's ref; the navigation step is in the `goBack` prop.
    sheet.current?.onCloseBottomSheet();
  };
  return (
    <TitledSheet ref={sheet} title={strings('bridge.networks')} goBack={() => goBackIfFocused(navigation)}>
      <ListItem
        variant="one-line"
        title={strings('bridge.all_networks')}
        isSelected={!selected}
        onPress={() => choose(undefined)}
        testID={IDs.network('all')}
      />
      {ranking.map(({ chainId, name }) => (
        <ListItem
          key={chainId}
          variant="one-line"
          avatar={<AvatarNetwork name={name} src={getNetworkBadgeSource(chainId)} />}
          title={name}
          isSelected={chainId === selected}
          onPress={() => choose(chainId)}
          testID={IDs.network(chainId)}
        />
      ))}
    </TitledSheet>
  );
}
