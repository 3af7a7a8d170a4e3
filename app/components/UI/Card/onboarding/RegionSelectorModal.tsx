import { type BottomSheetRef, Text, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { ListItemSelect } from '~/component-library/components/List/ListItemSelect';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails, goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import type { Region } from './rules/regions';
import { RegionSelectorSelectors as ids } from './testIds';

const { MODALS } = RouteNames.CARD;

export type RegionSelectorParams = {
  regions: readonly Region[];
  renderAreaCode?: boolean;
  selectedRegionKey?: string;
};

export const createRegionSelectorModalNavigationDetails = createNavigationDetails(MODALS.ID, MODALS.REGION_SELECTOR);

let onValueChange: ((region: Region) => void) | undefined;

/** Sets the callback for the next chosen region. */
export function setOnValueChange(callback: ((region: Region) => void) | undefined): void {
  onValueChange = callback;
}

export function RegionSelectorModal() {
  const tw = useTailwind();
  const navigation = useNavigation();
  const { regions = [], renderAreaCode, selectedRegionKey } = useParams<RegionSelectorParams>();
  const sheet = useRef<BottomSheetRef>(null);
  const [query, setQuery] = useState('');
  const wanted = query.trim().toLowerCase();
  const found = regions.filter(({ name, areaCode = '' }) => `${name} +${areaCode}`.toLowerCase().includes(wanted));
  const pick = (region: Region) => {
    onValueChange?.(region);
    sheet.current?.onCloseBottomSheet();
  };
  return (
    <TitledSheet
      ref={sheet}
      isTall
      title={strings('card.card_onboarding.choose_country')}
      goBack={() => goBackIfFocused(navigation)}
      top={<SearchTextField value={query} onChangeText={setQuery} placeholder={strings('deposit.search')} />}
    >
      {found.map((region) => (
        <ListItemSelect
          key={region.key}
          isSelected={region.key === selectedRegionKey}
          accessibilityRole="button"
          onPress={() => pick(region)}
          testID={ids.ITEM}
        >
          <View style={tw('flex-row items-center gap-3')}>
            <Text testID={ids.EMOJI}>{region.emoji}</Text>
            <Text testID={ids.NAME}>{region.name}</Text>
            {renderAreaCode && region.areaCode ? <Text testID={ids.AREA_CODE}>{`(+${region.areaCode})`}</Text> : null}
          </View>
        </ListItemSelect>
      ))}
    </TitledSheet>
  );
}
