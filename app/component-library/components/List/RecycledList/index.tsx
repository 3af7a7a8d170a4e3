import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import type { Ref } from 'react';
import { Platform } from 'react-native';
import { OrderedCell } from './OrderedCell';

export type { ListRenderItem, ListRenderItemInfo } from '@shopify/flash-list';

/** A long list that reuses its rows while scrolling. Screen readers read it in visual order. */
export function RecycledList<Item>(props: FlashListProps<Item> & { ref?: Ref<FlashListRef<Item>> }) {
  return <FlashList CellRendererComponent={Platform.OS === 'web' ? OrderedCell : undefined} {...props} />;
}
