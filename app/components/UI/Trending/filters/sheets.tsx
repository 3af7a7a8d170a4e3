import { AvatarIcon, AvatarNetwork, type BottomSheetRef, ListItem } from '@nembra/design-system';
import { type CaipChainId, getHexEvmChainId } from '@nembra/primitives';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings, type TextKey } from '~/locales/i18n';
import { getNetworkBadgeSource } from '~/util/assets';
import { NetworkOption, useTrendingChainIds } from '../networks';
import { PriceChangeOption, SortDirection, TimeOption } from '../options';
import { getTrendingOptionTestId, TrendingTokensBottomSheetTestIds as ids } from '../testIds';
import { useNetworkName } from './useNetworkName';

type SheetProps<Choice> = { selected: Choice; onChoose: (choice: Choice) => void; onClose: () => void };

export const PRICE_CHANGE_LABELS = {
  [PriceChangeOption.PriceChange]: 'trending.price_change',
  [PriceChangeOption.Volume]: 'trending.volume',
  [PriceChangeOption.MarketCap]: 'trending.market_cap',
} as const satisfies Record<PriceChangeOption, TextKey>;

export const TIME_LABELS = {
  [TimeOption.TwentyFourHours]: 'trending.time_24h',
  [TimeOption.SixHours]: 'trending.time_6h',
  [TimeOption.OneHour]: 'trending.time_1h',
  [TimeOption.FiveMinutes]: 'trending.time_5m',
} as const satisfies Record<TimeOption, TextKey>;

export function TrendingTokenNetworkBottomSheet({
  selected,
  onChoose,
  onClose,
}: SheetProps<readonly CaipChainId[] | undefined>) {
  const sheet = useRef<BottomSheetRef>(null);
  const chainIds = useTrendingChainIds();
  const choose = (choice: readonly CaipChainId[] | undefined) => {
    onChoose(choice);
    sheet.current?.onCloseBottomSheet();
  };
  return (
    <TitledSheet ref={sheet} title={strings('trending.networks')} onClose={onClose} testID={ids.NETWORK}>
      <NetworkRow isSelected={!selected?.length} onPress={() => choose(undefined)} />
      {chainIds.map((chainId) => (
        <NetworkRow
          key={chainId}
          chainId={chainId}
          isSelected={selected?.[0] === chainId}
          onPress={() => choose([chainId])}
        />
      ))}
    </TitledSheet>
  );
}

function NetworkRow({
  chainId,
  isSelected,
  onPress,
}: {
  chainId?: CaipChainId;
  isSelected: boolean;
  onPress: () => void;
}) {
  const name = useNetworkName(chainId && [chainId]);
  return (
    <ListItem
      variant="one-line"
      avatar={chainId ? <NetworkPicture chainId={chainId} name={name} /> : <AvatarIcon iconName="Global" size="sm" />}
      title={name}
      isSelected={isSelected}
      onPress={onPress}
      testID={getTrendingOptionTestId(chainId ?? NetworkOption.AllNetworks)}
    />
  );
}

const NetworkPicture = ({ chainId, name }: { chainId: CaipChainId; name: string }) => (
  <AvatarNetwork name={name} src={getNetworkBadgeSource(getHexEvmChainId(chainId) ?? chainId)} size="sm" />
);

type Order = { option: PriceChangeOption; direction: SortDirection };

/** Chooses the sort field. Pressing the selected field again reverses the order. */
export function TrendingTokenPriceChangeBottomSheet({ selected, onChoose, onClose }: SheetProps<Order>) {
  const sheet = useRef<BottomSheetRef>(null);
  const isFalling = selected.direction === SortDirection.Descending;
  return (
    <TitledSheet ref={sheet} title={strings('trending.sort_by')} onClose={onClose} testID={ids.PRICE_CHANGE}>
      {Object.values(PriceChangeOption).map((option) => {
        const isSelected = selected.option === option;
        const turned = isSelected && isFalling ? SortDirection.Ascending : SortDirection.Descending;
        return (
          <ListItem
            key={option}
            variant="one-line"
            title={strings(PRICE_CHANGE_LABELS[option])}
            value={isSelected ? strings(isFalling ? 'trending.highest_first' : 'trending.lowest_first') : undefined}
            isSelected={isSelected}
            onPress={() => {
              onChoose({ option, direction: turned });
              sheet.current?.onCloseBottomSheet();
            }}
            testID={getTrendingOptionTestId(option)}
          />
        );
      })}
    </TitledSheet>
  );
}

export function TrendingTokenTimeBottomSheet({ selected, onChoose, onClose }: SheetProps<TimeOption>) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={strings('trending.time')} onClose={onClose} testID={ids.TIME}>
      {Object.values(TimeOption).map((time) => (
        <ListItem
          key={time}
          variant="one-line"
          title={strings(TIME_LABELS[time])}
          isSelected={selected === time}
          onPress={() => {
            onChoose(time);
            sheet.current?.onCloseBottomSheet();
          }}
          testID={getTrendingOptionTestId(time)}
        />
      ))}
    </TitledSheet>
  );
}
