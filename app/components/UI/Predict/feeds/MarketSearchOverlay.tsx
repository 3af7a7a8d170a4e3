/*
 * Lets the user search markets in a layer above the current screen. The typed text goes through
 * useSettled and is trimmed into words, which drive the query, the key of the result list and the
 * text for no results. The field itself shows the unsettled text, so typing stays immediate. The
 * cancel button and the back button both end in onClose, and the parent decides whether the
 * overlay is mounted.
 */
import { Screen, TextButton, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import { PredictEventValues } from '@nembra/predict-controller';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { useBackButton } from '~/hooks/useBackButton';
import { useSettled } from '~/hooks/useSettled';
import { strings } from '~/locales/i18n';
import { usePredictSearch } from '../queries/useMarketLists';
import { PredictSearchSelectorsIDs as ids } from '../testIds';
import { MarketCards } from './MarketCards';

const PAUSE_MS = 300;

/** A search field with its results, which covers the screen. */
export function MarketSearchOverlay({ onClose, initialQuery = '' }: { onClose: () => void; initialQuery?: string }) {
  const tw = useTailwind();
  // The initial query is read on mount only; a later change of the prop has no effect.
  const [typed, setTyped] = useState(initialQuery);
  // Trimming turns a field of mere spaces into an empty string, for which no result list is
  // rendered below.
  const words = useSettled(typed, PAUSE_MS).trim();
  const found = usePredictSearch(words);
  // By React Native's convention, true reports the press as handled, so it closes the overlay
  // without also leaving the screen beneath.
  useBackButton(
    useCallback(() => {
      onClose();
      return true;
    }, [onClose]),
  );
  // Beside the enlarged button, the field would have room for only a few letters.
  const isStacked = useIsTextEnlarged();
  const header = (
    <View style={tw('px-6', isStacked ? 'items-end' : 'flex-row items-center gap-3')}>
      <View style={tw(isStacked ? 'w-full' : 'flex-1')}>
        <SearchTextField
          autoFocus
          value={typed}
          onChangeText={setTyped}
          placeholder={strings('predict.search.placeholder')}
          testID={ids.FIELD}
        />
      </View>
      <TextButton onPress={onClose} testID={ids.CANCEL_BUTTON}>
        {strings('predict.search.cancel')}
      </TextButton>
    </View>
  );
  // The list is keyed by the words, so each new search mounts a fresh one instead of keeping the
  // scroll position of the last.
  return (
    <View style={tw('absolute inset-0')}>
      <Screen isScrollable={false} hasGutter={false} header={header} testID={ids.OVERLAY}>
        {words ? (
          <MarketCards
            key={words}
            {...found}
            emptyText={strings('predict.search.nothing', { words })}
            entryPoint={PredictEventValues.ENTRY_POINT.PREDICT_FEED}
          />
        ) : null}
      </Screen>
    </View>
  );
}
