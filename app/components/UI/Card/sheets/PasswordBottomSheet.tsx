import { useNavigation } from '@react-navigation/native';
import { PasswordSheet } from '~/components/UI/PasswordInput';
import { useAuthentication } from '~/core/Authentication';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { PasswordBottomSheetSelectors as ids } from '../testIds';

type Params = RouteParams[typeof RouteNames.CARD.MODALS.PASSWORD];

/** Asks for the wallet's password if the phone has none stored, and then runs `onSuccess`. */
export function PasswordBottomSheet() {
  const { goBack } = useNavigation();
  const { reauthenticate } = useAuthentication();
  // After a reload of the page there is no callback.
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
