/*
 * Renders a horizontal row of network filters: all networks, up to four single networks, and a
 * button with the number of networks left out. The component keeps no selection of its own; it
 * reports presses to its parent and marks whatever `selectedChainId` says.
 */
import type { ChainRankingEntry } from '@nembra/bridge-controller';
import { AvatarNetwork, FilterButton, useTailwind } from '@nembra/design-system';
import { ScrollView } from 'react-native';
import { strings } from '~/locales/i18n';
import { getNetworkBadgeSource } from '~/util/assets';
import { BridgeTokenSelectorSelectorsIDs as IDs } from '../testIds';
import { useNetworkRanking } from './useNetworkRanking';

/**
 * Counts network buttons only; the ones for all networks and for more networks come on top.
 */
export const MAX_VISIBLE_PILLS = 4;

type NetworkPillsProps = {
  enabledChainIds?: readonly string[];
  /** A CAIP-2 id; undefined for all networks. */
  selectedChainId: string | undefined;
  onSelect(chainId: string | undefined): void;
  /** Opens the list of all networks. */
  onMore(): void;
};

/** Buttons for the first few networks, and one that opens the full list. */
export function NetworkPills({ enabledChainIds, selectedChainId, onSelect, onMore }: NetworkPillsProps) {
  const tw = useTailwind();
  const ranking = useNetworkRanking(enabledChainIds);
  // The rest is counted against this list, so with 9 ranked networks and 4 visible ones the last
  // button reports 5.
  const visible = getVisibleChains(ranking, selectedChainId);
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={tw('grow-0')}
      contentContainerStyle={tw('gap-2 px-6 pb-3')}
    >
      <FilterButton isSelected={!selectedChainId} onPress={() => onSelect(undefined)} testID={IDs.ALL_NETWORKS}>
        {strings('bridge.all_networks')}
      </FilterButton>
      {visible.map(({ chainId, name }) => (
        <FilterButton
          key={chainId}
          isSelected={chainId === selectedChainId}
          startAccessory={<AvatarNetwork name={name} src={getNetworkBadgeSource(chainId)} size="xs" />}
          onPress={() => onSelect(chainId)}
          testID={IDs.networkPill(chainId)}
        >
          {name}
        </FilterButton>
      ))}
      {ranking.length > visible.length ? (
        <FilterButton onPress={onMore} testID={IDs.MORE_NETWORKS}>
          {strings('bridge.more_networks', { count: ranking.length - visible.length })}
        </FilterButton>
      ) : null}
    </ScrollView>
  );
}

/** A network chosen from the full list replaces the last button. */
function getVisibleChains(
  ranking: readonly ChainRankingEntry[],
  selectedChainId: string | undefined,
): readonly ChainRankingEntry[] {
  const first = ranking.slice(0, MAX_VISIBLE_PILLS);
  // Comes from the same array as `first`, so the identity check in `includes` is enough. With A to
  // F ranked and F selected, the result is A, B, C, F; with B selected it stays A, B, C, D. An id
  // that is missing from the ranking leaves the first four, none of them marked.
  const selected = ranking.find(({ chainId }) => chainId === selectedChainId);
  return !selected || first.includes(selected) ? first : [...first.slice(0, -1), selected];
}
