import { type BottomSheetRef, Button, ButtonRow, Text, TextColor, useControlWords } from '@nembra/design-system';
import { useRef } from 'react';
import { useDispatch } from 'react-redux';
import { setShowFiatOnTestnets } from '~/actions/settings';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { FiatOnTestnetsBottomSheetSelectorsIDs as ids } from '../testIds';

/** Warns that scammers ask victims to turn this on, so that worthless test coins look like a payment. */
export function FiatOnTestnetsSheet({ onClose }: { onClose: () => void }) {
  const dispatch = useDispatch();
  const words = useControlWords();
  const sheet = useRef<BottomSheetRef>(null);
  const close = () => sheet.current?.onCloseBottomSheet();

  function turnOn(): void {
    dispatch(setShowFiatOnTestnets(true));
    close();
  }

  return (
    <TitledSheet
      ref={sheet}
      title={strings('app_settings.fiat_on_testnets_title')}
      onClose={onClose}
      footer={
        <ButtonRow>
          <Button isFullWidth testID={ids.CANCEL_BUTTON} variant="secondary" onPress={close}>
            {words.cancel}
          </Button>
          <Button isFullWidth testID={ids.CONTINUE_BUTTON} onPress={turnOn}>
            {strings('app_settings.turn_on')}
          </Button>
        </ButtonRow>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('app_settings.fiat_on_testnets_warning')}</Text>
    </TitledSheet>
  );
}
