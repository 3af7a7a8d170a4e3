/*
 * Fills a recycling list with a thousand invented holdings, built once when the module loads, so
 * scrolling isn't slowed by making data. Screen has its own scrolling turned off because the list
 * scrolls itself.
 */
import { AvatarToken, BadgeNetwork, BadgeWrapper, ListItem, Screen, TextColor } from '@nembra/design-system';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { withCurrencySign } from '~/util/amounts';
import { nothing } from './samples';

/**
 * Index 0 gives "Token 1" with "0.0000 T1", and index 1 gives "Token 2" with "7.3100 T2". Indexes
 * divisible by 3 (0, 3, 6 and so on) get the loss, the others the gain.
 */
const HOLDINGS = Array.from({ length: 1000 }, (_, index) => ({
  key: `${index}`,
  name: `Token ${index + 1}`,
  amount: `${(index * 7.31).toFixed(4)} T${index + 1}`,
  fiat: withCurrencySign((index * 3.17).toFixed(2)),
  change: index % 3 ? '+1.20%' : '-0.84%',
}));

/** A list of a thousand tokens, for testing how it scrolls. */
export function ListSection({ onBack }: { onBack: () => void }) {
  return (
    <Screen title="1,000 tokens" onBack={onBack} isScrollable={false}>
      <RecycledList data={HOLDINGS} keyExtractor={({ key }) => key} renderItem={renderHolding} />
    </Screen>
  );
}

/**
 * Sits at module level so that the list receives the same function on each render.
 */
function renderHolding({ item }: { item: (typeof HOLDINGS)[number] }) {
  return (
    <ListItem
      avatar={
        <BadgeWrapper badge={<BadgeNetwork name="Base" />}>
          <AvatarToken name={item.name} size="lg" />
        </BadgeWrapper>
      }
      title={item.name}
      description={item.amount}
      value={item.fiat}
      subvalue={item.change}
      subvalueProps={item.change.startsWith('+') ? GAINED : LOST}
      onPress={nothing}
    />
  );
}

/**
 * The sign at the start of the change text picks between these two. They are shared objects, so a
 * row gets the same props object each time it is drawn.
 */
const GAINED = { color: TextColor.SuccessDefault };
const LOST = { color: TextColor.ErrorDefault };
