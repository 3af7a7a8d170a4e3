import { useNavigation } from '@react-navigation/native';
import { PasswordSheet } from '~/components/UI/PasswordInput';
import { useAuthentication } from '~/core/Authentication';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { PasswordBottomSheetSelectors as ids } from '../testIds';

type Params = RouteParams[typeof RouteNames.CARD.MODALS.PASSWORD];

/** Asks for the wallet's password where the phone keeps none, and then goes on with what it was asked for. */
export function PasswordBottomSheet() {
  const { goBack } = useNavigation();
  const { reauthenticate } = useAuthentication();
  // Callbacks do not outlive a reload of the page.
  const { onSuccess, description } = useParams<Partial<Params>>();
  const goOn = () => onSuccess?.().catch((error) => AppLogger.error(error, 'What a password was asked for has failed'));

  return (
    <PasswordSheet
      title={strings('card.password_sheet.title')}
      description={description ?? strings('card.password_sheet.description')}
      confirmLabel={strings('controls.confirm')}
      onConfirm={reauthenticate}
      failureText={strings('card.password_sheet.failed')}
      onConfirmed={goOn}
      goBack={goBack}
      inputTestID={ids.PASSWORD_INPUT}
      buttonTestID={ids.CONFIRM_BUTTON}
    />
  );
}
