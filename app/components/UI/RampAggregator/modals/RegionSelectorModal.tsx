import { Input, Text } from '@nembra/design-system';
import type { Country } from '@nembra/on-ramp-sdk';
import { useState } from 'react';
import { trackEvent } from '~/core/Ramps';
import { strings } from '~/locales/i18n';
import { useRampSDK } from '../sdk/RampSDKProvider';
import { ChoiceModal } from './ChoiceModal';

export function RegionSelectorModal() {
  const { countries, isBuy, selectedRegion, setSelectedRegion } = useRampSDK();
  const [opened, setOpened] = useState<Country>();
  const [search, setSearch] = useState('');
  const rows: readonly Country[] = opened?.states ?? countries;
  const wanted = search.trim().toLowerCase();

  const choose = (region: Country) => {
    trackEvent('RAMP_REGION_SELECTED', {
      country_id: opened?.id ?? region.id,
      state_id: opened && region.id,
      location: isBuy ? 'Amount to Buy Screen' : 'Amount to Sell Screen',
      is_unsupported_onramp: !region.support?.buy,
      is_unsupported_offramp: !region.support?.sell,
    });
    setSelectedRegion(region);
  };
  const open = (country: Country | undefined) => {
    setOpened(country);
    setSearch('');
  };
  const isSelected = ({ id }: Country) => selectedRegion?.id === id || selectedRegion?.id.split('-')[0] === id;

  return (
    <ChoiceModal
      isTall
      title={opened?.name ?? strings('fiat_on_ramp_aggregator.region_title')}
      onBack={opened && (() => open(undefined))}
      top={
        <Input
          value={search}
          onChangeText={setSearch}
          placeholder={strings('fiat_on_ramp_aggregator.search_regions')}
          accessibilityLabel={strings('fiat_on_ramp_aggregator.search_regions')}
        />
      }
      choices={rows
        .filter(({ name, id }) => (name ?? id).toLowerCase().includes(wanted))
        .map((region) => ({
          id: region.id,
          title: region.name ?? region.id,
          avatar: region.emoji ? <Text>{region.emoji}</Text> : undefined,
          isSelected: isSelected(region),
          isOpener: Boolean(region.states?.length),
          onPress: () => (region.states?.length ? open(region) : choose(region)),
        }))}
    />
  );
}
