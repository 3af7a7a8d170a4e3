import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { usePredictDeposit } from '../money/flows';

/** Proposes to bring money to the venue, or begins that at once. */
export function PredictAddFundsModal() {
  const { autoDeposit = false } = useParams<{ autoDeposit?: boolean }>();
  return autoDeposit ? <DepositAtOnce /> : <AddFundsSheet />;
}

function AddFundsSheet() {
  const sheet = useRef<BottomSheetRef>(null);
  const { deposit } = usePredictDeposit();
  return (
    <TitledSheet
      ref={sheet}
      title={strings('predict.add_funds.title')}
      goBack={useCloseScreen()}
      testID="predict-add-funds-sheet"
      footer={
        <Button
          isFullWidth
          onPress={() => sheet.current?.onCloseBottomSheet(() => void deposit())}
          testID="predict-add-funds-button"
        >
          {strings('predict.portfolio.add_funds')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('predict.add_funds.text')}</Text>
    </TitledSheet>
  );
}

/** Draws nothing, and goes with the confirmation that lies over it. */
function DepositAtOnce() {
  const navigation = useNavigation();
  const { deposit } = usePredictDeposit();
  const close = useCloseScreen();
  const wasLeft = useRef(false);
  const leave = useEffectEvent(close);
  const begin = useEffectEvent(async () => {
    await deposit();
    // It ended before anything was shown: an empty screen would lie over the app.
    if (!wasLeft.current) leave();
  });
  useEffect(() => {
    const stops = [
      navigation.addListener('blur', () => {
        wasLeft.current = true;
      }),
      navigation.addListener('focus', () => {
        if (!wasLeft.current) return;
        wasLeft.current = false;
        leave();
      }),
    ];
    void begin();
    return () => {
      for (const stop of stops) stop();
    };
  }, [navigation]);
  return null;
}
