import { TabEmptyState, useTailwind } from '@nembra/design-system';
import { formatChainIdToCaip } from '@nembra/primitives';
import { Fragment, type ReactNode } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { selectOrdersNetworkFilter } from '~/selectors/bridge';
import { OrdersTabsSelectorsIDs } from './testIds';

export type OrdersPanel<Item> = {
  items: readonly Item[];
  renderItem?(item: Item, index: number): ReactNode;
  keyExtractor?(item: Item, index: number): string;
  /** The id can have any format. */
  getItemChainId?(item: Item): string | undefined;
  emptyDescription: string;
};

export function OrdersTabPanel<Item>({
  items,
  renderItem,
  keyExtractor = (_item, index) => String(index),
  getItemChainId,
  emptyDescription,
}: OrdersPanel<Item>) {
  const tw = useTailwind();
  const networkFilter = useSelector(selectOrdersNetworkFilter);
  const shown = items.filter((item) => itemMatchesNetworkFilter(item, networkFilter, getItemChainId));
  if (shown.length === 0 || !renderItem) return <OrdersEmptyState description={emptyDescription} />;
  return (
    <View testID={OrdersTabsSelectorsIDs.CONTENT} style={tw('px-6')}>
      {shown.map((item, index) => (
        <Fragment key={keyExtractor(item, index)}>{renderItem(item, index)}</Fragment>
      ))}
    </View>
  );
}

function itemMatchesNetworkFilter<Item>(
  item: Item,
  networkFilter: string | undefined,
  getItemChainId: OrdersPanel<Item>['getItemChainId'],
): boolean {
  if (!networkFilter || !getItemChainId) return true;
  const chainId = getItemChainId(item);
  return chainId !== undefined && formatChainIdToCaip(chainId) === networkFilter;
}

export function OrdersEmptyState({ description }: { description: string }) {
  const tw = useTailwind();
  return (
    <View testID={OrdersTabsSelectorsIDs.EMPTY_STATE} style={tw('items-center py-8')}>
      <TabEmptyState description={description} />
    </View>
  );
}
