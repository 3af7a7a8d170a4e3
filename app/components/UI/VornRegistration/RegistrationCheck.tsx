/*
 * Fills the screen with a spinner and a text while the registration form waits for the inviter
 * policy or for the recognition of the wallet. It runs no check itself.
 */
import { Box, IconColor, Screen, Spinner, Text, TextColor } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { VornRegistrationSelectorsIDs } from './testIds';

export function RegistrationCheck({ onBack }: { onBack?: () => void }) {
  return (
    <Screen testID={VornRegistrationSelectorsIDs.CHECKING} onBack={onBack} isScrollable={false}>
      <Box twClassName="flex-1 items-center justify-center gap-4 pb-28">
        <Spinner color={IconColor.IconDefault} />
        <Text color={TextColor.TextAlternative} twClassName="text-center">
          {strings('vorn_registration.checking')}
        </Text>
      </Box>
    </Screen>
  );
}
