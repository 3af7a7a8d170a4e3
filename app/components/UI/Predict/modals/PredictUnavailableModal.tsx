import type { BottomSheetRef } from '@nembra/design-system';
import { Button, Text, TextButton, TextColor, useTailwind } from '@nembra/design-system';
import { useRef } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { EngineHolder } from '~/core/Engine/holder';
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

/** Says that nobody can bet from here, or that nobody could find out. */
export function PredictUnavailableModal() {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const goBack = useCloseScreen();
  const { isUnknown } = useSelector(selectPredictEligibility);
  const close = () => sheet.current?.onCloseBottomSheet();
  return (
    <TitledSheet
      ref={sheet}
      title={strings(isUnknown ? 'predict.unavailable.unknown_title' : 'predict.unavailable.title')}
      goBack={goBack}
      testID={ids.SHEET}
      footer={
        <Button
          isFullWidth
          onPress={() => {
            if (isUnknown) void EngineHolder.context.PredictController.refreshEligibility();
            close();
          }}
          testID={ids.CHECK_AGAIN}
        >
          {strings(isUnknown ? 'predict.error.retry' : 'predict.withdraw_unavailable.got_it')}
        </Button>
      }
    >
      <View style={tw('gap-3')}>
        <Text color={TextColor.TextAlternative}>
          {strings(isUnknown ? 'predict.unavailable.unknown_text' : 'predict.unavailable.text')}
        </Text>
        {isUnknown ? null : (
          <TextButton
            twClassName="min-h-11 self-start"
            onPress={() => openHelpLink(buildSettings.polymarketTermsUrl)}
            testID={ids.POLYMARKET_TERMS_LINK}
          >
            {strings('predict.unavailable.terms')}
          </TextButton>
        )}
      </View>
    </TitledSheet>
  );
}
