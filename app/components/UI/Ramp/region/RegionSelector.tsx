import {
  Icon,
  IconColor,
  ListItem,
  ListItemVariant,
  Screen,
  Spinner,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import type { RampsCountry, RampsCountryState } from '@nembra/ramps-controller';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { useBackButton } from '~/hooks/useBackButton';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { useRampNavigation } from '../flowNavigation';
import { useRampsCountries } from '../hooks/useRampsCatalogue';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { REGION_SELECTOR_TEST_IDS as ids } from '../testIds';
import { getRegionCode } from './getRegionCode';

type Row = { country: RampsCountry; state?: RampsCountryState };

/** Selects the user's region, on which the available tokens and providers depend. */
export function RegionSelector() {
  const tw = useTailwind();
  const { goBack } = useRampNavigation();
  const { countries, isLoading, error } = useRampsCountries();
  const { userRegion, setUserRegion } = useRampsUserRegion();
  const [opened, setOpened] = useState<RampsCountry>();
  const [query, setQuery] = useState('');
  const rows = useMemo(() => listRows(countries, opened, query), [countries, opened, query]);

  const leaveStates = () => {
    setOpened(undefined);
    setQuery('');
    return true;
  };
  useBackButton(opened ? leaveStates : undefined);

  async function choose({ country, state }: Row): Promise<void> {
    if (!state && country.states?.length) {
      setOpened(country);
      setQuery('');
      return;
    }
    try {
      const code = getRegionCode(country, state);
      if (code) await setUserRegion(code);
      goBack();
    } catch (failure) {
      AppLogger.error(failure, 'RegionSelector: the region could not be changed');
    }
  }

  const isSelected = ({ country, state }: Row): boolean => {
    const code = userRegion?.regionCode;
    const own = getRegionCode(country, state);
    return Boolean(code && own && (code === own || (!state && code.startsWith(`${own}-`))));
  };

  const drawEmpty = () => {
    if (isLoading && countries.length === 0) return <Spinner />;
    if (error && countries.length === 0) {
      return (
        <>
          <Text>{strings('fiat_on_ramp_aggregator.error')}</Text>
          <Text color={TextColor.TextAlternative}>{error}</Text>
        </>
      );
    }
    return query ? (
      <Text color={TextColor.TextAlternative}>
        {strings('fiat_on_ramp_aggregator.region.no_region_results', { searchString: query })}
      </Text>
    ) : null;
  };

  return (
    <Screen
      title={opened?.name ?? strings('fiat_on_ramp_aggregator.region.select_region')}
      onBack={opened ? leaveStates : goBack}
      backButtonProps={{ testID: ids.BACK_BUTTON }}
      isScrollable={false}
      hasGutter={false}
    >
      <View style={tw('px-6 pb-3')}>
        <SearchTextField
          value={query}
          onChangeText={setQuery}
          placeholder={strings(
            opened
              ? 'fiat_on_ramp_aggregator.region.search_by_state'
              : 'fiat_on_ramp_aggregator.region.search_by_country',
          )}
        />
      </View>
      <RecycledList
        data={rows}
        keyExtractor={({ country, state }) => `${country.isoCode} ${state?.stateId ?? ''}`}
        extraData={userRegion}
        renderItem={({ item }) => (
          <ListItem
            variant={ListItemVariant.OneLine}
            isSelected={isSelected(item)}
            startAccessory={
              item.state ? (
                // Aligns the rows of a search result, in which states are listed below their country.
                opened ? undefined : (
                  <View style={tw('w-6')} />
                )
              ) : (
                <Text>{item.country.flag}</Text>
              )
            }
            title={item.state?.name ?? item.country.name}
            endAccessory={
              !item.state && item.country.states?.length ? (
                <Icon name="ArrowRight" color={IconColor.IconAlternative} />
              ) : undefined
            }
            onPress={() => void choose(item)}
          />
        )}
        ListEmptyComponent={<View style={tw('items-center gap-2 px-6 pt-8')}>{drawEmpty()}</View>}
        maintainVisibleContentPosition={{ disabled: true }}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={tw('px-6 pb-8')}
      />
    </Screen>
  );
}

function listRows(countries: readonly RampsCountry[], opened: RampsCountry | undefined, query: string): Row[] {
  const wanted = query.trim().toLowerCase();
  const isFound = (name = '') => name.toLowerCase().includes(wanted);
  const statesOf = (country: RampsCountry): Row[] => (country.states ?? []).map((state) => ({ country, state }));
  if (opened) return statesOf(opened).filter(({ state }) => isFound(state?.name));
  if (!wanted) return countries.map((country) => ({ country }));
  return countries.flatMap((country) => {
    const states = statesOf(country).filter(({ state }) => isFound(state?.name));
    return isFound(country.name) || states.length > 0 ? [{ country }, ...states] : [];
  });
}
