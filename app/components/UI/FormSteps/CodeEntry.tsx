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
import { useEffect, useState } from 'react';
import { StyleSheet, TextInput, useWindowDimensions, View } from 'react-native';
import { SECOND } from '~/constants/time';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';

export const CODE_LENGTH = 6;
const GAP = 5;
const RESEND_PAUSE_S = 30;

type CodeEntryProps = {
  code: string;
  /** Receives only digits, at most as many as there are cells. */
  onChange(code: string): void;
  /** Resolves to whether another code was sent. */
  onResend(): Promise<boolean>;
  testIDs: { INPUT: string; PASTE?: string };
};

/** Entry of a code that was sent to the user, with a button to send it again after a while. */
export function CodeEntry({ code, onChange, onResend, testIDs }: CodeEntryProps) {
  const tw = useTailwind();
  const [pause, setPause] = useState(RESEND_PAUSE_S);
  useEffect(() => {
    if (pause === 0) return;
    const timer = setTimeout(() => setPause(pause - 1), SECOND);
    return () => clearTimeout(timer);
  }, [pause]);

  const change = (text: string) => onChange(text.replace(/\D/g, '').slice(0, CODE_LENGTH));
  const resend = async () => {
    if (await onResend()) setPause(RESEND_PAUSE_S);
  };
  return (
    <>
      <CodeField code={code} onChange={change} testID={testIDs.INPUT} />
      <ButtonRow>
        <TextButton testID={testIDs.PASTE} onPress={async () => change(await ClipboardHelper.getString())}>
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
    </>
  );
}

/** Size of each cell, so that six fit side by side. */
export function getOtpCellSize(deviceWidth: number): number {
  const room = deviceWidth - 30 - GAP * (CODE_LENGTH - 1);
  return Math.min(50, Math.max(40, Math.floor(room / CODE_LENGTH)));
}

function CodeField({ code, onChange, testID }: { code: string; onChange(code: string): void; testID: string }) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const [isFocused, setIsFocused] = useState(true);
  // A wide window shows the app at a phone's width.
  const size = getOtpCellSize(Math.min(useWindowDimensions().width, 480));
  return (
    <View style={[tw('flex-row self-start'), { gap: GAP, maxWidth: '100%' }]}>
      {Array.from({ length: CODE_LENGTH }, (_, index) => {
        const isNext = isFocused && index === Math.min(code.length, CODE_LENGTH - 1);
        const borderColor = isNext ? colors['info-default'] : 'transparent';
        return (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: the cells have a fixed order
            key={index}
            style={[
              tw('shrink items-center justify-center rounded-lg bg-muted'),
              { width: size, height: size, borderWidth: 1, borderColor },
            ]}
          >
            <Text variant={TextVariant.HeadingLg} fontWeight={FontWeight.Bold} maxFontSizeMultiplier={1}>
              {code[index] ?? ''}
            </Text>
          </View>
        );
      })}
      {/* One text field covers all cells, so that paste and autofill enter the whole code at once. */}
      <TextInput
        testID={testID}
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
