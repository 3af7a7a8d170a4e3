/*
 * Lists the feature flags with a search, a filter by kind and a button that resets every override.
 * The hooks supply the flags, the counts and the functions that change them; the screen itself
 * keeps only the search text and the chosen kind. Each row reports a new value or a reset, which
 * is passed on under the flag's name. The names of the counts also serve as the filter's options,
 * so isOfKind has to understand each of them.
 */
import { Button, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { OptionPickerSheet, useOverlay } from '~/component-library/components/Select/OptionPickerSheet';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { FeatureFlagOverrideSelectorsIDs as ids } from '../testIds';
import { FlagOverrideRow } from './FlagOverrideRow';
import { type FeatureFlagEntry, isBooleanFlag } from './featureFlagList';
import { useFeatureFlagOverride, useFeatureFlagStats } from './useFeatureFlagOverride';

/** Overrides the feature flags of the flag service on this phone. */
export function FeatureFlagOverride() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { featureFlagsList, setOverride, removeOverride, clearAllOverrides } = useFeatureFlagOverride();
  const stats = useFeatureFlagStats();
  // The picker opens its sheet through show, and the sheet is drawn as overlay. It stands after
  // the Screen, as its sibling, so that it lies over the page and does not scroll with it.
  const { overlay, show } = useOverlay();
  const [search, setSearch] = useState('');
  // One of the names in stats. With "total" the kind does not limit the list; any other name has
  // to equal the flag's type, or "boolean" for every flag that isBooleanFlag accepts.
  const [kind, setKind] = useState('total');
  // Flag names are put in lower case too, so " Lamp " finds lampColour. An empty search matches
  // every name, because each string includes the empty one.
  const wanted = search.trim().toLowerCase();

  // Nothing is cleared until the second button is pressed; Cancel has no handler and only closes
  // the alert.
  const askToClear = () =>
    showAlert({
      title: 'Clear All Overrides',
      message: 'Are you sure you want to clear all feature flag overrides? This action cannot be undone.',
      buttons: [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Clear All', style: 'destructive', onPress: clear },
      ],
    });

  // Runs from the alert's button, outside rendering, where an error boundary would not catch an
  // error. So a failure is caught here and shown in a second alert.
  function clear(): void {
    try {
      clearAllOverrides();
    } catch (error) {
      const reason = error instanceof Error ? error.message : 'Unknown error';
      showAlert({ title: 'Error', message: `Failed to clear overrides: ${reason}` });
    }
  }

  // The outer view fills the screen, which gives the overlay the full area to cover.
  return (
    <View style={tw('flex-1')}>
      <Screen testID={ids.CONTAINER} onBack={goBack} backButtonProps={{ testID: ids.BACK_BUTTON }}>
        <PageTitle title={strings('developer.flags_title')} />
        <View style={tw('gap-4')}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {Object.entries(stats)
              .map(([kind, count]) => `${kind} ${count}`)
              .join(' · ')}
          </Text>
          <Button isFullWidth variant="secondary" isDanger size="md" onPress={askToClear} testID={ids.CLEAR_BUTTON}>
            Clear All
          </Button>
          <SearchTextField
            value={search}
            onChangeText={setSearch}
            placeholder={strings('developer.flags_search')}
            testID={ids.SEARCH}
          />
          <OptionPickerSheet
            title={strings('developer.flags_kind')}
            options={Object.keys(stats).map((name) => ({ value: name, label: name }))}
            value={kind}
            onChange={setKind}
            show={show}
          />
          <View style={tw('gap-6')}>
            {featureFlagsList
              .filter((flag) => flag.name.toLowerCase().includes(wanted) && isOfKind(flag, kind))
              .map((flag) => (
                <FlagOverrideRow
                  key={flag.name}
                  flag={flag}
                  onChange={(value) => setOverride(flag.name, value)}
                  onReset={() => removeOverride(flag.name)}
                />
              ))}
          </View>
        </View>
      </Screen>
      {overlay}
    </View>
  );
}

/** Matches the groups that are counted above the list: all boolean flags count as one kind. */
const isOfKind = (flag: FeatureFlagEntry, kind: string) =>
  kind === 'total' || (isBooleanFlag(flag) ? 'boolean' : flag.type) === kind;
