/*
 * Draws the protocols in a recycled list that can be pulled to refresh. An empty list shows a
 * skeleton while loading and an empty state afterwards, which offers a retry if the last request
 * failed.
 */
import type { DeFiProtocolGroup } from '@nembra/defi-positions-controller';
import { layout, useTailwind, useThemeColors } from '@nembra/design-system';
import { RefreshControl, View } from 'react-native';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { TokenListSkeleton } from '~/components/UI/Tokens';
import { useRefresh } from '~/hooks/useRefresh';
import type { DeFiPositionsView } from '../useDeFiPositions';
import { DefiEmptyState } from './DefiEmptyState';
import { ProtocolRow } from './ProtocolRow';

/** All protocols in which the selected account has positions. */
export function DeFiPositionsList({ status, isOld, protocols, refresh: readAgain }: DeFiPositionsView) {
  const tw = useTailwind();
  const colors = useThemeColors();
  // The pull gesture and the retry button share this wrapped function, while `readAgain` is the
  // plain request from the props.
  const { isRefreshing, refresh } = useRefresh(readAgain);
  return (
    <RecycledList
      data={protocols}
      keyExtractor={getGroupId}
      renderItem={drawRow}
      contentContainerStyle={tw('pb-8')}
      showsVerticalScrollIndicator={false}
      ListEmptyComponent={
        <View style={tw('px-6')}>
          {status === 'loading' ? <TokenListSkeleton /> : <DefiEmptyState isUnavailable={isOld} onRetry={refresh} />}
        </View>
      }
      refreshControl={
        <RefreshControl
          refreshing={isRefreshing}
          onRefresh={refresh}
          colors={[colors['primary-default'] ?? '']}
          progressBackgroundColor={colors['background-section']}
        />
      }
    />
  );
}

/**
 * The key and row functions stand outside the component, so they stay the same functions on each
 * render.
 */
const getGroupId = ({ groupId }: DeFiProtocolGroup) => groupId;

/**
 * Each row brings its own side padding, since the full view draws its screen without a gutter.
 */
function drawRow({ item }: { item: DeFiProtocolGroup }) {
  return (
    <View style={{ paddingHorizontal: layout.gutter }}>
      <ProtocolRow protocol={item} />
    </View>
  );
}
