/*
 * Keeps two facts about a social failure: the error to explain, and whether the session has ended,
 * which decides if a new login is offered. The failure comes first from the route's params and
 * later from useUnlock through onSocialFailure. Other failures arrive as useUnlock's own error
 * text. SocialPassword draws the form, and the password submitted there goes to
 * unlockWithPassword.
 */
import { ButtonVariant } from '@nembra/design-system';
import { isLoginEndedError } from '@nembra/seedless-onboarding-controller';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { useNoToastsWhileLocked } from '~/hooks/useNoToastsWhileLocked';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { useParams } from '~/util/navigation/navUtils';
import { createForgotPasswordNavDetails } from '../reset/navigationDetails';
import { useDeviceAuthentication } from '../useDeviceAuthentication';
import { useUnlock } from '../useUnlock';
import { describeSocialError } from './describeSocialError';
import { SocialPassword } from './SocialPassword';
import { usePromptSeedlessRelogin } from './usePromptSeedlessRelogin';

type RehydrateParams = {
  isSeedlessPasswordOutdated?: boolean;
  /** The error that led to this screen. */
  failure?: unknown;
};

/** Opens a wallet with a social login after its password was changed on another phone, or its session has expired. */
export function Rehydrate() {
  const { navigate } = useNavigation<NavigationReference>();
  const { isSeedlessPasswordOutdated = false, failure: firstFailure } = useParams<RehydrateParams>();
  const deviceAuthentication = useDeviceAuthentication();
  const [failure, setFailure] = useState(firstFailure);
  // Kept apart from failure, because typing clears the message through clear. The button for a new
  // login must stay until that login succeeds or a later social failure has another cause.
  const [isLoginEnded, setIsLoginEnded] = useState(isLoginEndedError(firstFailure));
  const { connection, isLoggingIn, logInAgain } = usePromptSeedlessRelogin(() => {
    setFailure(undefined);
    setIsLoginEnded(false);
  });
  const { disabled, error, clearError, unlockWithPassword } = useUnlock({
    locked: true,
    onTypedPasswordProven: deviceAuthentication.applyWish,
    // Without this callback, useUnlock would replace the route with REHYDRATE, which is this
    // screen, and the typed password would be lost.
    onSocialFailure(latest) {
      setFailure(latest);
      setIsLoginEnded(isLoginEndedError(latest));
    },
  });
  useNoToastsWhileLocked();
  const clear = () => {
    setFailure(undefined);
    clearError();
  };

  return (
    <SocialPassword
      title={strings('login.title')}
      description={strings(isSeedlessPasswordOutdated ? 'login.password_changed' : 'login.social_password')}
      error={failure ? describeSocialError(failure) : error}
      isBusy={disabled || isLoggingIn}
      onChange={clear}
      onSubmit={(password) => {
        // An old social failure would hide the result of this attempt, because failure takes
        // precedence over error above.
        clear();
        unlockWithPassword(password);
      }}
      deviceAuthentication={deviceAuthentication}
      other={{
        label: strings('login.forgot_password'),
        onPress: () => navigate(...createForgotPasswordNavDetails()),
      }}
    >
      {connection && isLoginEnded ? (
        <NoticeAction
          label={strings('login.log_in_again')}
          variant={ButtonVariant.Secondary}
          isLoading={isLoggingIn}
          onPress={logInAgain}
        />
      ) : null}
    </SocialPassword>
  );
}
