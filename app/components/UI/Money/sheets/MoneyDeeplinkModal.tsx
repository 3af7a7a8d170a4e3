/*
 * Shows a short welcome with a single button that leads into the onboarding. Leaving the sheet by
 * its close button starts nothing, so the user stays on the screen below.
 */
import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { redirectToOnboardingIfNeeded } from '../onboarding/redirectToOnboardingIfNeeded';
import { MoneyDeeplinkModalTestIds as ids } from '../testIds';

/** Welcomes a user who came by a link and has never opened the money account. */
export function MoneyDeeplinkModal() {
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  // The redirect is given to the closing sheet as its callback, so the onboarding doesn't open
  // while the sheet is still on the screen. Nothing waits for the redirect's result, which is why
  // its promise is discarded with `void`.
  return (
    <TitledSheet
      ref={sheet}
      title={strings('money.deeplink.title')}
      titleProps={{ testID: ids.TITLE }}
      closeButtonProps={{ testID: ids.CLOSE_BUTTON }}
      goBack={goBack}
      testID={ids.SHEET}
      footer={
        <Button
          size="lg"
          isFullWidth
          onPress={() => sheet.current?.onCloseBottomSheet(() => void redirectToOnboardingIfNeeded({}))}
          testID={ids.PRIMARY_BUTTON}
        >
          {strings('money.deeplink.button')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative} testID={ids.DESCRIPTION}>
        {strings('money.deeplink.description')}
      </Text>
    </TitledSheet>
  );
}
