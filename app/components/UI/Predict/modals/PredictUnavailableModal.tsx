import type { BottomSheetRef } from '@nembra/design-system';
import { Button, Text, TextButton, TextColor, useTailwind } from '@nembra/design-system';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { EngineHolder } from '~/core/Engine/holder';
import { useInterval } from '~/hooks/useInterval';
import { strings } from '~/locales/i18n';
import { buildSettings } from '~/platform/build-settings';
import { selectPredictEligibility } from '~/selectors/predictController';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { openHelpLink } from '~/util/openHelpLink';

export const PREDICT_UNAVAILABLE_TEST_IDS = {
  SHEET: 'predict-unavailable-sheet',
  CHECK_AGAIN: 'predict-unavailable-check-again',
  POLYMARKET_TERMS_LINK: 'polymarket-terms-link',
} as const;
const ids = PREDICT_UNAVAILABLE_TEST_IDS;
const CHECK_INTERVAL_MS = 5000;

/**
 * Says that bets are not accepted in the user's region, or that the region is not known yet; then it keeps asking.
 * Closes once bets are accepted.
 */
export function PredictUnavailableModal() {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const closeScreen = useCloseScreen();
  const { eligible: isEligible, isUnknown } = useSelector(selectPredictEligibility);
  // False once the user is eligible, so that the closing sheet does not show a refusal.
  const isRefused = !isEligible && !isUnknown;
  const [isAsking, setAsking] = useState(false);
  const close = () => sheet.current?.onCloseBottomSheet();
  const closeLatest = useEffectEvent(close);
  useEffect(() => {
    if (isEligible) closeLatest();
  }, [isEligible]);
  const ask = () => EngineHolder.context.PredictController.refreshEligibility();
  useInterval(ask, { delay: isUnknown ? CHECK_INTERVAL_MS : undefined });
  const askAgain = async () => {
    setAsking(true);
    await ask();
    setAsking(false);
  };
  return (
    <TitledSheet
      ref={sheet}
      title={strings(isRefused ? 'predict.unavailable.title' : 'predict.unavailable.unknown_title')}
      onClose={closeScreen}
      testID={ids.SHEET}
      footer={
        <Button
          isFullWidth
          isLoading={isAsking}
          onPress={isRefused ? close : () => void askAgain()}
          testID={ids.CHECK_AGAIN}
        >
          {strings(isRefused ? 'predict.withdraw_unavailable.got_it' : 'predict.error.retry')}
        </Button>
      }
    >
      <View style={tw('gap-3')}>
        <Text color={TextColor.TextAlternative}>
          {strings(isRefused ? 'predict.unavailable.text' : 'predict.unavailable.unknown_text')}
        </Text>
        {isRefused ? (
          <TextButton
            twClassName="min-h-11 self-start"
            onPress={() => openHelpLink(buildSettings.polymarketTermsUrl)}
            testID={ids.POLYMARKET_TERMS_LINK}
          >
            {strings('predict.unavailable.terms')}
          </TextButton>
        ) : null}
      </View>
    </TitledSheet>
  );
}
