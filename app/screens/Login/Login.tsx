/*
 * Draws the unlock screen and passes each way of proving the owner (typed password, stored
 * password released by the phone, passkey) to `useUnlock`, whose `disabled` and `error` drive the
 * controls. After a typed password is proven, the wishes set with the two switches are applied,
 * "remember me" before the phone's authentication. The forgotten-password sheet receives a
 * callback from here, so that unlocking with the phone can lead straight on to changing the
 * password. The typed password lives in component state only until an attempt starts.
 */
import {
  Button,
  ButtonSize,
  HelpText,
  Label,
  MarkRuler,
  Screen,
  Switch,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  toast,
  useTailwind,
  useTextScale,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { type TextInput, useWindowDimensions, View } from 'react-native';
import { PasswordInput, UsePasskeyButton } from '~/components/UI/PasswordInput';
import { useNoToastsWhileLocked } from '~/hooks/useNoToastsWhileLocked';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { crypto } from '~/platform/crypto';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { openInMain } from '~/util/navigation/openInMain';
import { handOverSecret } from '~/util/secretHandover';
import { whenIdle } from '~/util/whenIdle';
import { DeviceAuthenticationButton } from './DeviceAuthenticationButton';
import { createForgotPasswordNavDetails } from './reset/navigationDetails';
import { LoginViewSelectors } from './testIds';
import { useDeviceAuthentication } from './useDeviceAuthentication';
import { useRememberMe } from './useRememberMe';
import { useUnlock } from './useUnlock';

/** Opens a locked wallet, with the password or with the phone's biometrics or passcode. */
export function Login() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const { locked = false } = useParams<{ locked?: boolean }>();
  const { height } = useWindowDimensions();
  // Height measured in units of the user's text size: 780 points at scale 2 leave 390, which is
  // below 400 and therefore cramped, while the same window at scale 1 keeps 780 and gets the tall
  // ruler.
  const room = height / useTextScale();
  const isCramped = room < 400;
  const field = useRef<TextInput>(null);
  const [password, setPassword] = useState('');
  // `isWanted` is the state of the switch, whereas `way.isSetUp` tells whether the phone can
  // already be asked. The button for the phone needs both.
  const { way, isWanted, setWish, applyWish, refresh } = useDeviceAuthentication();
  const rememberMe = useRememberMe();
  const { disabled, error, clearError, unlockWithPassword, unlockWithStoredPassword, unlockWithPasskey } = useUnlock({
    locked,
    // Runs with the password that was just proven. The phone's authentication is applied only if
    // "remember me" is off, which matches the switches: the second one is hidden while the first
    // is on.
    async onTypedPasswordProven(proven) {
      await rememberMe.applyWish(proven);
      if (!rememberMe.isWanted) await applyWish(proven);
    },
  });
  useNoToastsWhileLocked();

  // The keyboard's done key also calls this, bypassing the button's disabled state, so an empty
  // field or a running attempt has to be refused here.
  const submit = () => {
    if (disabled || !password) return;
    // Clears the field at once, but `password` in this closure keeps the typed value, so the next
    // line still sends it.
    setPassword('');
    unlockWithPassword(password);
  };

  // Drops the keyboard and any half-typed password before the phone asks. The result is passed on
  // because `openForgotPassword` needs the released password; undefined means there is none to
  // continue with.
  const askPhone = async () => {
    field.current?.blur();
    setPassword('');
    const released = await unlockWithStoredPassword();
    // During the attempt, the phone may have deleted the stored password.
    refresh();
    return released;
  };

  // The sheet gets `unlock` only if the phone's authentication is set up; otherwise `device` is
  // undefined and the sheet offers just the reset. `unlock` runs later, when the user picks it
  // there, and stops quietly if no password was released.
  const openForgotPassword = () => {
    const unlock = async () => {
      const released = await askPhone();
      if (released === undefined) return;
      // The change needs the old password, and the phone would ask its owner again before it releases that.
      const params = { passwordKey: handOverSecret(released) };
      openInMain(navigation, {
        screen: RouteNames.SETTINGS_VIEW,
        params: { screen: RouteNames.SETTINGS.CHANGE_PASSWORD, params },
      });
    };
    navigation.navigate(
      ...createForgotPasswordNavDetails({ device: way?.isSetUp ? { label: way.label, unlock } : undefined }),
    );
  };

  // The inline error belongs to `useUnlock`, and this screen can only clear it, so a passkey
  // request that fails is told in a toast.
  const tellOfPasskey = (failure: unknown) => {
    AppLogger.error(failure, 'The phone did not answer for the passkey');
    toast({ title: strings('login.passkey_failed') });
  };

  // Built once and placed either in the footer or, on a cramped screen, at the end of the scrolled
  // content, never in both.
  const switches = (
    <>
      {rememberMe.isOffered ? (
        <Switch
          label={strings('app_settings.remember_me.title')}
          isOn={rememberMe.isWanted}
          onValueChange={rememberMe.setIsWanted}
          isDisabled={disabled}
          testID={LoginViewSelectors.REMEMBER_ME_SWITCH}
        />
      ) : null}
      {way && !rememberMe.isWanted ? (
        <Switch
          label={way.label}
          isOn={isWanted}
          onValueChange={setWish}
          isDisabled={disabled}
          testID={LoginViewSelectors.BIOMETRIC_SWITCH}
        />
      ) : null}
    </>
  );

  // During an attempt the unlock button counts as loading, not as disabled, although the field is
  // already empty. The fallback icon and label of the phone button only fill its props when `way`
  // is undefined, and then it is hidden.
  return (
    <Screen
      testID={LoginViewSelectors.CONTAINER}
      footer={
        <View style={tw('gap-7')}>
          {isCramped ? null : switches}
          <View style={tw('flex-row gap-3')}>
            <Button
              size={ButtonSize.Lg}
              twClassName="flex-1"
              isDisabled={!password && !disabled}
              isLoading={disabled}
              onPress={submit}
              testID={LoginViewSelectors.LOGIN_BUTTON_ID}
            >
              {strings('login.unlock_button')}
            </Button>
            <DeviceAuthenticationButton
              hidden={!way?.isSetUp || !isWanted}
              iconName={way?.iconName ?? 'Fingerprint'}
              accessibilityLabel={way?.label ?? ''}
              isDisabled={disabled}
              onPress={askPhone}
              style={tw('h-14 w-14 rounded-xl bg-muted')}
            />
          </View>
        </View>
      }
    >
      {isCramped ? null : <MarkRuler height={room < 760 ? 80 : 160} />}
      <Text
        variant={TextVariant.PageHeading}
        accessibilityRole="header"
        twClassName="mb-8 mt-12"
        testID={LoginViewSelectors.TITLE_ID}
      >
        {strings('login.title')}
      </Text>
      <Label variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="mb-2">
        {strings('login.password')}
      </Label>
      <PasswordInput
        ref={field}
        accessibilityLabel={strings('login.password')}
        value={password}
        onChangeText={(text) => {
          // Prepared while the user types, because it would delay the unlock.
          if (!password) whenIdle(crypto.prepare);
          // `password` above is still the value before this change, so the preparation is
          // scheduled when the field goes from empty to "a", but not from "a" to "ab".
          setPassword(text);
          // An error stays visible until the next edit, which shows that the message no longer
          // refers to what is in the field.
          clearError();
        }}
        onSubmitEditing={submit}
        submitBehavior="submit"
        returnKeyType="done"
        isError={error !== undefined}
        testID={LoginViewSelectors.PASSWORD_INPUT}
      />
      {error ? (
        <HelpText severity="danger" twClassName="mt-2" testID={LoginViewSelectors.PASSWORD_ERROR}>
          {error}
        </HelpText>
      ) : null}
      <UsePasskeyButton isDisabled={disabled} onAnswer={unlockWithPasskey} onFailure={tellOfPasskey} />
      <TextButton
        twClassName="mt-3 self-start"
        isDisabled={disabled}
        onPress={openForgotPassword}
        testID={LoginViewSelectors.RESET_WALLET}
      >
        {strings('login.forgot_password')}
      </TextButton>
      {/* Below the field they would hide it on a small phone with enlarged text. */}
      {isCramped ? <View style={tw('gap-7 pt-7')}>{switches}</View> : null}
    </Screen>
  );
}
