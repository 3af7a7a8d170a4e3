import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { goBackIfFocused } from '~/util/navigation/navUtils';
import { PerpsTradeButtonsSelectorsIDs as ids } from '../testIds';

/** Explains why the app cannot add to a position with cross margin, which was opened elsewhere. */
export function PerpsCrossMarginWarningBottomSheet() {
  const navigation = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('perps.cross_margin.title')}
      goBack={() => goBackIfFocused(navigation)}
      testID={ids.CROSS_MARGIN_SHEET}
      footer={
        <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()}>
          {strings('perps.cross_margin.got_it')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('perps.cross_margin.text')}</Text>
    </TitledSheet>
  );
}
