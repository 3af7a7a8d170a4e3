import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import type { Ref } from 'react';
import { Platform } from 'react-native';
import { OrderedCell } from './OrderedCell';

export type { ListRenderItem, ListRenderItemInfo } from '@shopify/flash-list';

/** A long list whose rows are reused while it scrolls, and which is read in the order in which it is drawn. */
export function RecycledList<Item>(props: FlashListProps<Item> & { ref?: Ref<FlashListRef<Item>> }) {
  return <FlashList CellRendererComponent={Platform.OS === 'web' ? OrderedCell : undefined} {...props} />;
}
