import { SelectButton, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { strings } from '~/locales/i18n';
import {
  PRICE_CHANGE_LABELS,
  TIME_LABELS,
  TrendingTokenNetworkBottomSheet,
  TrendingTokenPriceChangeBottomSheet,
  TrendingTokenTimeBottomSheet,
} from './sheets';
import { useNetworkName } from './useNetworkName';
import type { TrendingFilters } from './useTrendingFilters';

type Sheet = 'option' | 'network' | 'time';

/** The filter buttons, and the sheet of the pressed one. Render `FilterSheets` where it can cover the screen. */
export function useFilterSheets(filters: TrendingFilters) {
  const [open, setOpen] = useState<Sheet>();
  return { filters, open, show: setOpen, close: () => setOpen(undefined) };
}

type FilterSheetsState = ReturnType<typeof useFilterSheets>;

export function TrendingFilterBar({
  sheets: { filters, show },
  testIDs = {},
}: {
  sheets: FilterSheetsState;
  testIDs?: Partial<Record<Sheet, string>>;
}) {
  const tw = useTailwind();
  const { option, time, chainIds } = filters;
  const network = useNetworkName(chainIds);
  const buttons = [
    ['option', strings(PRICE_CHANGE_LABELS[option]), strings('trending.sort_by')],
    ['network', network, strings('trending.networks')],
    ['time', strings(TIME_LABELS[time]), strings('trending.time')],
  ] as const;
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={tw('grow-0')}
      contentContainerStyle={tw('gap-2 px-6 py-2')}
    >
      {buttons.map(([sheet, label, what]) => (
        <SelectButton
          key={sheet}
          size="sm"
          onPress={() => show(sheet)}
          accessibilityLabel={`${what}, ${label}`}
          testID={testIDs[sheet]}
        >
          {label}
        </SelectButton>
      ))}
    </ScrollView>
  );
}

export function FilterSheets({ sheets: { filters, open, close } }: { sheets: FilterSheetsState }) {
  const { option, direction, time, chainIds, changeSort, changeNetwork, changeTime } = filters;
  if (open === 'network') {
    return <TrendingTokenNetworkBottomSheet selected={chainIds} onChoose={changeNetwork} onClose={close} />;
  }
  if (open === 'time') return <TrendingTokenTimeBottomSheet selected={time} onChoose={changeTime} onClose={close} />;
  if (open !== 'option') return null;
  return (
    <TrendingTokenPriceChangeBottomSheet
      selected={{ option, direction }}
      onChoose={(order) => changeSort(order.option, order.direction)}
      onClose={close}
    />
  );
}
