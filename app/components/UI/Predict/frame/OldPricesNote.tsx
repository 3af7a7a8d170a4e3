/*
 * Polls the prediction controller for the state of its two price connections and shows a note once
 * prices have stopped arriving. `silence` counts failed checks in a row and controls the note
 * together with the offline flag from the store.
 */
import { Icon, IconColor, IconSize, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { useInterval } from '~/hooks/useInterval';
import { strings } from '~/locales/i18n';
import { selectIsOffline } from '~/selectors/connectivityController';

const LOOK_EVERY_MS = 2000;
/** How many checks may fail first: connecting takes a moment, and a lost connection is restored automatically. */
const PATIENCE = 3;

/** Warns that the prices on the screen are outdated while there is no connection. */
export function OldPricesNote() {
  const tw = useTailwind();
  const isOffline = useSelector(selectIsOffline);
  const [silence, setSilence] = useState(0);
  useInterval(
    () => {
      const status = EngineHolder.context.PredictController.getConnectionStatus();
      // A closed connection counts only while something is subscribed through it, as otherwise no
      // price depends on it.
      const isMute =
        (status.priceSubscriptionCount > 0 && !status.marketConnected) ||
        (status.cryptoPriceSubscriptionCount > 0 && !status.rtdsConnected);
      // One good check resets the count. The cap stops it at 3, so a long outage causes no further
      // renders.
      setSilence((count) => (isMute ? Math.min(PATIENCE, count + 1) : 0));
    },
    { delay: LOOK_EVERY_MS },
  );
  // Being offline shows the note at once, without waiting for three failed checks.
  if (!isOffline && silence < PATIENCE) return null;
  return (
    <View
      accessibilityLiveRegion="polite"
      style={tw('flex-row items-center justify-center gap-2 bg-section px-6 py-3')}
      testID="predict-old-prices"
    >
      <Icon name="Clock" size={IconSize.Sm} color={IconColor.IconAlternative} />
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} style={tw('shrink')}>
        {strings('predict.error.old_prices')}
      </Text>
    </View>
  );
}
