/*
 * Leads the user into a deposit, either through a sheet with a button or directly. The direct
 * variant draws nothing and follows the focus of its screen to know when it has to close.
 */
import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { usePredictDeposit } from '../money/flows';

/** Suggests a deposit, or starts one at once. */
export function PredictAddFundsModal() {
  const { autoDeposit = false } = useParams<{ autoDeposit?: boolean }>();
  return autoDeposit ? <DepositAtOnce /> : <AddFundsSheet />;
}

function AddFundsSheet() {
  const sheet = useRef<BottomSheetRef>(null);
  const { deposit } = usePredictDeposit();
  // The deposit starts in the callback of the closing sheet, so that the sheet is out of the way
  // first.
  return (
    <TitledSheet
      ref={sheet}
      title={strings('predict.add_funds.title')}
      onClose={useCloseScreen()}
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

/** Renders nothing, and closes together with the confirmation above it. */
function DepositAtOnce() {
  const navigation = useNavigation();
  const { deposit } = usePredictDeposit();
  const close = useCloseScreen();
  // A ref and not state, because begin has to read the current value after its await, and nothing
  // is drawn from it.
  const wasLeft = useRef(false);
  // An effect event sees the latest close without being a dependency. As a dependency, a new
  // function would run the effect again and start a second deposit.
  const leave = useEffectEvent(close);
  const begin = useEffectEvent(async () => {
    await deposit();
    // The deposit ended before a confirmation appeared: an empty screen would stay over the app.
    if (!wasLeft.current) leave();
  });
  useEffect(() => {
    const stops = [
      navigation.addListener('blur', () => {
        wasLeft.current = true;
      }),
      navigation.addListener('focus', () => {
        // A focus without an earlier blur is the screen's own appearance and must not close it.
        if (!wasLeft.current) return;
        wasLeft.current = false;
        leave();
      }),
    ];
    // Comes after the listeners, so that a blur caused by the deposit is not missed.
    void begin();
    return () => {
      for (const stop of stops) stop();
    };
  }, [navigation]);
  return null;
}
