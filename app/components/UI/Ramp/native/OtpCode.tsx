import { HttpError } from '@nembra/controller-host';
import {
  ButtonRow,
  FontWeight,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, TextInput, useWindowDimensions, View } from 'react-native';
import { SECOND } from '~/constants/time';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { ClipboardHelper } from '~/util/clipboard';
import { useParams } from '~/util/navigation/navUtils';
import { StepScreen } from './StepScreen';
import { getMailedAddress, isHttpUnauthorized, mailSignInCode, signInToNativeProvider } from './signIn';
import { OtpCodeSelectorsIDs as ids } from './testIds';
import type { SignInParams } from './types';
import { useNativeStep } from './useNativeStep';

const LENGTH = 6;
const GAP = 5;
const RESEND_PAUSE_S = 30;

/** Asks for the code that was mailed, and then goes on with what the sign-in was for. */
export function OtpCode() {
  const tw = useTailwind();
  const next = useParams<SignInParams>();
  const [email] = useState(getMailedAddress);
  const { navigation, isBusy, error, setError, run, resume } = useNativeStep(next.headlessSessionId);
  const [code, setCode] = useState('');
  const isSignedIn = useRef(false);
  const [pause, setPause] = useState(RESEND_PAUSE_S);

  useEffect(() => {
    if (pause === 0) return;
    const timer = setTimeout(() => setPause(pause - 1), SECOND);
    return () => clearTimeout(timer);
  }, [pause]);

  const submit = (typed = code) =>
    run(
      async () => {
        // A code works once: if what comes after it fails, only that is tried again.
        if (!isSignedIn.current) {
          try {
            await signInToNativeProvider(typed);
            isSignedIn.current = true;
          } catch (refusal) {
            // One that has reached nobody can be sent again.
            if (refusal instanceof HttpError) setCode('');
            throw refusal;
          }
        }
        if ('orderId' in next) navigation.advance(RouteNames.RAMP.BANK_DETAILS, next);
        else await resume(next);
      },
      (failure) => (isHttpUnauthorized(failure) ? strings('deposit.otp_code.invalid') : undefined),
    );

  const change = (text: string) => {
    const typed = text.replace(/\D/g, '').slice(0, LENGTH);
    setError(undefined);
    setCode(typed);
    if (typed.length === LENGTH && code.length < LENGTH) void submit(typed);
  };
  const resend = () =>
    run(async () => {
      await mailSignInCode(email);
      setPause(RESEND_PAUSE_S);
    });

  return (
    <StepScreen
      step={2}
      testID={ids.OTP_CODE_SCREEN}
      onBack={navigation.goBack}
      title={strings('deposit.otp_code.title')}
      description={strings('deposit.otp_code.description', { email })}
      error={error}
      action={{
        label: strings('deposit.otp_code.submit'),
        isLoading: isBusy,
        isDisabled: code.length < LENGTH,
        onPress: () => void submit(),
        testID: ids.SUBMIT_BUTTON,
      }}
    >
      <CodeField code={code} onChange={change} />
      <ButtonRow>
        <TextButton testID={ids.PASTE_BUTTON} onPress={async () => change(await ClipboardHelper.getString())}>
          {strings('deposit.otp_code.paste')}
        </TextButton>
        <View style={tw('items-end')}>
          {pause > 0 ? (
            <Text color={TextColor.TextAlternative}>{strings('deposit.otp_code.resend_in', { seconds: pause })}</Text>
          ) : (
            <TextButton onPress={resend}>{strings('deposit.otp_code.resend')}</TextButton>
          )}
        </View>
      </ButtonRow>
    </StepScreen>
  );
}

/** The side of one of six cells that stand beside each other. */
export function getOtpCellSize(deviceWidth: number): number {
  const room = deviceWidth - 30 - GAP * (LENGTH - 1);
  return Math.min(50, Math.max(40, Math.floor(room / LENGTH)));
}

function CodeField({ code, onChange }: { code: string; onChange(code: string): void }) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const [isFocused, setIsFocused] = useState(true);
  // A wide window shows the app in a phone's width.
  const size = getOtpCellSize(Math.min(useWindowDimensions().width, 480));
  return (
    <View style={[tw('flex-row self-start'), { gap: GAP }]}>
      {Array.from({ length: LENGTH }, (_, index) => {
        const isNext = isFocused && index === Math.min(code.length, LENGTH - 1);
        const borderColor = isNext ? colors['info-default'] : 'transparent';
        return (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place
            key={index}
            style={[
              tw('items-center justify-center rounded-lg bg-muted'),
              { width: size, height: size, borderWidth: 1, borderColor },
            ]}
          >
            <Text variant={TextVariant.HeadingLg} fontWeight={FontWeight.Bold} maxFontSizeMultiplier={1}>
              {code[index] ?? ''}
            </Text>
          </View>
        );
      })}
      {/* One field lies over all cells, so that a keyboard's proposal and a paste fill them at once. */}
      <TextInput
        testID={ids.OTP_CODE_INPUT}
        accessibilityLabel={strings('deposit.otp_code.label')}
        value={code}
        onChangeText={onChange}
        onFocus={() => setIsFocused(true)}
        onBlur={() => setIsFocused(false)}
        autoFocus
        caretHidden
        inputMode="numeric"
        autoComplete="one-time-code"
        style={[StyleSheet.absoluteFill, { opacity: 0.01, color: 'transparent' }]}
      />
    </View>
  );
}
