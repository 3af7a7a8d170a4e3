/*
 * Holds the typed password in local state and hands it over through onSubmit, from the button or
 * the password field. What a submission does, which error is shown and when the screen is busy are
 * for the caller to decide. The switch only records a wish through setWish;
 * useDeviceAuthentication applies it once the password has opened the wallet.
 */
import { type ButtonProps, ButtonVariant, Screen, Switch } from '@nembra/design-system';
import { type ReactNode, useState } from 'react';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { PasswordEntry } from '~/components/UI/PasswordInput';
import { strings } from '~/locales/i18n';
import { LoginViewSelectors as IDs } from '../testIds';
import type { useDeviceAuthentication } from '../useDeviceAuthentication';

type SocialPasswordProps = {
  title: string;
  description: string;
  error: string | undefined;
  isBusy: boolean;
  onSubmit: (password: string) => void;
  onChange: () => void;
  /**
   * Just the parts the switch needs: applyWish stays with the caller, which can pass it to
   * useUnlock as onTypedPasswordProven.
   */
  deviceAuthentication: Pick<ReturnType<typeof useDeviceAuthentication>, 'way' | 'isWanted' | 'setWish'>;
  /** An alternative for users who do not know this password. */
  other: Pick<ButtonProps, 'onPress'> & { label: string };
  onBack?: () => void;
  /** Shown above the buttons. */
  children?: ReactNode;
};

/** Asks for the password of a wallet with a social login, which is the same on all phones. */
export function SocialPassword(props: SocialPasswordProps) {
  const { title, description, error, isBusy, onSubmit, onChange, deviceAuthentication, other, onBack, children } =
    props;
  // way is undefined until the phone has answered, and stays so if it offers no way to unlock. No
  // switch is drawn then.
  const { way, isWanted, setWish } = deviceAuthentication;
  const [password, setPassword] = useState('');
  const submit = () => {
    // The password field submits too and is not disabled with the button, so an empty password or
    // a second submission is stopped here.
    if (password && !isBusy) onSubmit(password);
  };

  return (
    <Screen
      testID={IDs.CONTAINER}
      onBack={onBack}
      backButtonProps={{ isDisabled: isBusy }}
      footer={
        <>
          {children}
          {way ? (
            <Switch
              label={way.label}
              isOn={isWanted}
              onValueChange={setWish}
              isDisabled={isBusy}
              testID={IDs.BIOMETRIC_SWITCH}
            />
          ) : null}
          <NoticeAction
            label={strings('login.unlock_button')}
            isDisabled={!password && !isBusy}
            isLoading={isBusy}
            onPress={submit}
            testID={IDs.LOGIN_BUTTON_ID}
          />
          <NoticeAction
            label={other.label}
            variant={ButtonVariant.Tertiary}
            isDisabled={isBusy}
            onPress={other.onPress}
            testID={IDs.OTHER_METHODS_BUTTON}
          />
        </>
      }
    >
      <PageTitle title={title} description={description} titleTestID={IDs.TITLE_ID} />
      <PasswordEntry
        password={password}
        onPasswordChange={(text) => {
          // The text stays after a failed attempt so that it can be corrected, while onChange lets
          // the caller drop the outdated message.
          setPassword(text);
          onChange();
        }}
        onSubmit={submit}
        warningMessage={error ?? ''}
        testID={IDs.PASSWORD_INPUT}
        warningTestID={IDs.PASSWORD_ERROR}
      />
    </Screen>
  );
}
