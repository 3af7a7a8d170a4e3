/*
 * Shows the watchlist in its editing form, where rows can be moved or removed. While a handle is
 * dragged, only `drag` changes: the row follows the finger and the rows it passes make room by a
 * transform. The drop turns the distance into a number of rows, and moveBy reports the new order
 * through onReorder. Screen reader actions reach moveBy directly. The component keeps no order of
 * its own, so the parent must pass the changed tokens back.
 */
import { ButtonIcon, Icon, IconColor, layout, useTailwind } from '@nembra/design-system';
import { useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector, ScrollView } from 'react-native-gesture-handler';
import { strings } from '~/locales/i18n';
import { TokenDetailsSource } from '~/util/assets';
import { mapWatchlistTokenToTrendingAsset, type WatchedToken } from './mapWatchlistTokenToTrendingAsset';
import { TrendingTokenRowItem } from './TrendingTokenRowItem';
import { WatchlistFullScreenViewSelectorsIDs as ids } from './testIds';

/**
 * The row being dragged and its vertical distance from where it started, negative when above.
 */
type Drag = { assetId: string; offset: number };

/** Rows that can be reordered by dragging their handle or by screen reader actions, and removed. */
export function EditableList({
  tokens,
  onReorder,
  onUnwatch,
}: {
  tokens: WatchedToken[];
  onReorder: (assetIds: string[]) => void;
  onUnwatch: (assetId: string) => void;
}) {
  const tw = useTailwind();
  const [drag, setDrag] = useState<Drag>();
  // Enlarged text makes the rows higher.
  const [rowHeight, setRowHeight] = useState<number>(layout.row);
  const assetIds = tokens.map(({ assetId }) => assetId);
  // Moves a row by a number of places, negative for up. The target is clamped to the list, so
  // dragging far past the end means the last place, and a move that changes nothing is not
  // reported.
  const moveBy = (assetId: string, steps: number) => {
    const from = assetIds.indexOf(assetId);
    const to = Math.min(Math.max(from + steps, 0), assetIds.length - 1);
    if (from < 0 || from === to) return;
    const others = assetIds.filter((other) => other !== assetId);
    // `to` is an index in the list without the moved row. Moving A by 2 in A, B, C, D leaves B, C,
    // D and inserts A at 2, giving B, C, A, D.
    onReorder([...others.slice(0, to), assetId, ...others.slice(to)]);
  };

  const draggedFrom = drag ? assetIds.indexOf(drag.assetId) : -1;
  // Changes over at half a row: with rows 60 high, an offset of 29 is 0 steps and one of 95 is 2.
  // The drop uses the same rounding, so the row lands where the gap was shown.
  const steps = drag ? Math.round(drag.offset / rowHeight) : 0;
  /** How far a row moves to make space for the dragged one. */
  const shiftOf = (index: number) => {
    if (!drag || index === draggedFrom) return drag?.offset ?? 0;
    // Dragged down: with row 1 moved by 2 steps, rows 2 and 3 go up by one height.
    if (steps > 0 && index > draggedFrom && index <= draggedFrom + steps) return -rowHeight;
    // Dragged up, the mirror case: with row 3 moved by -1 step, row 2 goes down by one height.
    return steps < 0 && index < draggedFrom && index >= draggedFrom + steps ? rowHeight : 0;
  };

  // Only the first row is measured, and its height stands for all, so the rows must be equally
  // high. The dragged row gets a z-index and a background to pass over its neighbours.
  return (
    <ScrollView contentContainerStyle={tw('pb-8 pl-6 pr-2')} testID={ids.TOKEN_LIST}>
      {tokens.map((token, index) => (
        <View
          key={token.assetId}
          testID={ids.EDITABLE_ROW}
          onLayout={index === 0 ? ({ nativeEvent }) => setRowHeight(nativeEvent.layout.height) : undefined}
          style={[
            tw('flex-row items-start gap-2', index === draggedFrom && 'z-10 bg-default'),
            { transform: [{ translateY: index === draggedFrom ? (drag?.offset ?? 0) : shiftOf(index) }] },
          ]}
        >
          <DragHandle
            name={token.name || token.symbol}
            onDrag={(offset) => setDrag({ assetId: token.assetId, offset })}
            onDrop={(offset) => {
              // Ends the shifts together with the reorder; otherwise the rows would be displaced
              // on top of their new positions.
              setDrag(undefined);
              moveBy(token.assetId, Math.round(offset / rowHeight));
            }}
            onMove={(by) => moveBy(token.assetId, by)}
          />
          <View style={tw('min-w-0 flex-1')}>
            <TrendingTokenRowItem
              asset={mapWatchlistTokenToTrendingAsset(token)}
              source={TokenDetailsSource.WatchlistFullscreen}
              position={index}
              isInteractive={false}
            />
          </View>
          <ButtonIcon
            iconName="StarFilled"
            size="lg"
            iconProps={{ color: 'primary-default' }}
            accessibilityLabel={strings('watchlist.unwatch', { token: token.name || token.symbol })}
            onPress={() => onUnwatch(token.assetId)}
            twClassName="mt-4"
            testID={ids.UNWATCH_STAR}
          />
        </View>
      ))}
    </ScrollView>
  );
}

type HandleProps = {
  name: string;
  /**
   * Distances are measured from the start of the gesture, not from the last update.
   */
  onDrag: (offset: number) => void;
  onDrop: (offset: number) => void;
  onMove: (steps: number) => void;
};

/**
 * "Increment" means up the list, which is a lower index and therefore -1.
 */
const MOVES = { increment: -1, decrement: 1 } as const;

function DragHandle(props: HandleProps) {
  const tw = useTailwind();
  // The gesture is created once, so handlers it captured directly would belong to the first render
  // and move rows by an outdated order. Reading them through this ref gives those of the latest
  // render.
  const latest = useRef(props);
  latest.current = props;
  // The empty dependency list keeps the same gesture while onDrag causes renders. An interrupted
  // gesture ends with distance 0, which clears the drag and moves nothing.
  const gesture = useMemo(
    () =>
      Gesture.Pan()
        .runOnJS(true)
        // Starts before the list's own scroll gesture.
        .minDistance(1)
        .onUpdate(({ translationY }) => latest.current.onDrag(translationY))
        // Ignore the position when the gesture was interrupted.
        .onFinalize(({ translationY }, isDropped) => latest.current.onDrop(isDropped ? translationY : 0)),
    [],
  );
  // In a browser, touchAction "none" stops a touch on the handle from scrolling the page instead
  // of dragging.
  return (
    <GestureDetector gesture={gesture} touchAction="none">
      <View
        accessible
        accessibilityRole="adjustable"
        accessibilityLabel={strings('watchlist.move', { token: props.name })}
        accessibilityActions={[
          { name: 'increment', label: strings('watchlist.move_up') },
          { name: 'decrement', label: strings('watchlist.move_down') },
        ]}
        onAccessibilityAction={({ nativeEvent: { actionName } }) => {
          // Other action names are ignored, as MOVES has no step for them.
          if (actionName === 'increment' || actionName === 'decrement') props.onMove(MOVES[actionName]);
        }}
        style={tw('mt-4 h-10 w-10 items-center justify-center')}
        testID={ids.DRAG_HANDLE}
      >
        <Icon name="Drag" color={IconColor.IconAlternative} />
      </View>
    </GestureDetector>
  );
}
