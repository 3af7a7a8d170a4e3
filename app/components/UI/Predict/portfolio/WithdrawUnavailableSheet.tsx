/*
 * Shows a bottom sheet with a title, an explanation and a button to confirm. The header's close
 * button and the confirm button both ask the sheet to close through its ref. The caller's onClose
 * is given to the sheet itself, so neither button calls it directly.
 */
import {
  BottomSheet,
  BottomSheetHeader,
  type BottomSheetRef,
  Button,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { useRef } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PREDICT_BALANCE_TEST_IDS as ids } from './testIds';

/** Explains that withdrawals are paused, and that the money is safe. */
export function WithdrawUnavailableSheet({ onClose }: { onClose: () => void }) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  // The ref is read at the time of the press, because it is still null during the first render.
  // Without a mounted sheet the call does nothing.
  const close = () => sheet.current?.onCloseBottomSheet();
  return (
    <BottomSheet ref={sheet} isScrollable onClose={onClose} testID={ids.WITHDRAW_UNAVAILABLE_SHEET}>
      <BottomSheetHeader
        onClose={close}
        closeButtonProps={{ testID: ids.WITHDRAW_UNAVAILABLE_CLOSE_BUTTON }}
        testID={ids.WITHDRAW_UNAVAILABLE_TITLE}
      >
        {strings('predict.withdraw_unavailable.title')}
      </BottomSheetHeader>
      <View style={tw('gap-6 px-6 pb-6')}>
        <Text
          variant={TextVariant.BodyMd}
          color={TextColor.TextAlternative}
          testID={ids.WITHDRAW_UNAVAILABLE_DESCRIPTION}
        >
          {strings('predict.withdraw_unavailable.text')}
        </Text>
        <Button onPress={close} testID={ids.WITHDRAW_UNAVAILABLE_GOT_IT_BUTTON}>
          {strings('predict.withdraw_unavailable.got_it')}
        </Button>
      </View>
    </BottomSheet>
  );
}
