import { type BottomSheetRef, Button, Text, TextButton, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { cardWebUrl } from '../constants';
import { RecurringFeeModalSelectors as ids } from '../testIds';

/** Explains the recurring fee of a metal card. */
export function RecurringFeeModal() {
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('card.recurring_fee.title')}
      titleProps={{ testID: ids.TITLE }}
      closeButtonProps={{ testID: ids.CLOSE_BUTTON }}
      goBack={goBack}
      testID={ids.CONTAINER}
      footer={
        <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()} testID={ids.GOT_IT_BUTTON}>
          {strings('controls.got_it')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative} testID={ids.DESCRIPTION}>
        {strings('card.recurring_fee.description')}
      </Text>
      <TextButton
        twClassName="self-start py-3"
        onPress={() => navigate(...createWebviewNavDetails({ url: `${cardWebUrl}/fees` }))}
        testID={ids.LEARN_MORE_LINK}
      >
        {strings('card.recurring_fee.learn_more')}
      </TextButton>
    </TitledSheet>
  );
}
