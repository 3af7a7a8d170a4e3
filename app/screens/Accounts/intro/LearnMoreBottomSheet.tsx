/*
 * Keeps the way to the recovery phrase help page shut until a checkbox is ticked. The tick lives
 * in local state, and the footer button stays disabled while it is false. The back button and the
 * footer button both close the sheet through its ref, and the footer button also hands over the
 * callback that navigates to the web page. The parent owns the sheet's presence and is told of the
 * closing through `onClose`.
 */
import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { Checkbox } from '~/component-library/components/Form/Checkbox';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { LEARN_MORE_BOTTOM_SHEET_TEST_IDS as ids } from '../testIds';

/** Warns about scams before it opens the help pages, where scammers ask people for their keys. */
export function LearnMoreBottomSheet({ onClose }: { onClose: () => void }) {
  const { navigate } = useNavigation<NavigationReference>();
  // Null until the sheet is mounted, hence the optional calls: a press before that does nothing.
  const sheet = useRef<BottomSheetRef>(null);
  const [isUnderstood, setIsUnderstood] = useState(false);
  // Given to `onCloseBottomSheet` instead of being called by the button itself, so that the
  // navigation goes through the closing of the sheet.
  const openHelp = () => navigate(...createWebviewNavDetails({ url: HelpLinks.RECOVERY_PHRASE }));
  return (
    <TitledSheet
      ref={sheet}
      testID={ids.BOTTOM_SHEET}
      title={strings('multichain_accounts.intro.learn_more')}
      titleProps={{ testID: ids.TITLE }}
      onBack={() => sheet.current?.onCloseBottomSheet()}
      backButtonProps={{ testID: ids.BACK_BUTTON }}
      onClose={onClose}
      closeButtonProps={{ testID: ids.CLOSE_BUTTON }}
      footer={
        <Button
          isFullWidth
          testID={ids.CONFIRM_BUTTON}
          isDisabled={!isUnderstood}
          onPress={() => sheet.current?.onCloseBottomSheet(openHelp)}
        >
          {strings('multichain_accounts.intro.open_help')}
        </Button>
      }
    >
      <Text testID={ids.DESCRIPTION} color={TextColor.TextAlternative} twClassName="pb-4">
        {strings('multichain_accounts.intro.learn_more_description')}
      </Text>
      <Checkbox
        testID={ids.CHECKBOX}
        labelTestID={ids.CHECKBOX_LABEL}
        label={strings('multichain_accounts.intro.learn_more_checkbox')}
        isChecked={isUnderstood}
        onPress={() => setIsUnderstood(!isUnderstood)}
      />
    </TitledSheet>
  );
}
