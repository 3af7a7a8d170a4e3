import { useTailwind } from '@nembra/design-system';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import type { SendAsset } from '../types';
import { type HighlightedEntry, HighlightedItem } from './HighlightedItem';
import { SendTokenRow } from './SendTokenRow';
import type { SendToken } from './selectSendTokens';

type SendTokenListProps = {
  tokens: readonly SendToken[];
  /** Shown above the tokens. */
  highlighted?: HighlightedEntry;
  onSelect(asset: SendAsset): void;
};

export function SendTokenList({ tokens, highlighted, onSelect }: SendTokenListProps) {
  const tw = useTailwind();
  return (
    <RecycledList
      data={tokens}
      keyExtractor={({ asset }) => `${asset.chainId} ${asset.address}`}
      renderItem={({ item }) => <SendTokenRow token={item} onPress={() => onSelect(item.asset)} />}
      ListHeaderComponent={highlighted ? <HighlightedItem item={highlighted} /> : null}
      maintainVisibleContentPosition={{ disabled: true }}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      contentContainerStyle={tw('px-6 pb-8')}
    />
  );
}
