/*
 * Shows a number, a message line and a keypad, while the parent owns the text. Each key press goes
 * out through onChange and returns as the new text, so the sheet keeps no copy. Confirming calls
 * onConfirm and then closes the sheet through its ref; cancelling only closes it.
 */
import {
  type BottomSheetRef,
  Button,
  ButtonRow,
  HelpText,
  HelpTextSeverity,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { type ReactNode, useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { AmountFigure, Keypad, type QuickAmount, QuickAmounts } from '~/components/UI/AmountEntry';
import { strings } from '~/locales/i18n';
import { useFirstPress } from './useFirstPress';

/** A sheet for entering one number with a keypad. */
export function KeypadEntrySheet({
  title,
  text,
  prefix,
  unit,
  decimals,
  note,
  error,
  obstacle,
  quickAmounts,
  confirmLabel = strings('perps.order.set'),
  isConfirmDisabled = false,
  onChange,
  onConfirm,
  onClose,
  children,
  testID,
}: {
  title: string;
  text: string;
  prefix?: string;
  unit?: string;
  /**
   * Passed on to the keypad; the sheet itself neither rounds nor checks the text.
   */
  decimals: number;
  /** An explanation below the number, replaced by an error. */
  note?: string;
  error?: string;
  /** The reason why no number can be confirmed yet. The number itself is not marked as wrong. */
  obstacle?: string;
  quickAmounts?: readonly QuickAmount[];
  confirmLabel?: string;
  /**
   * For blocking the button without showing a message; an error or obstacle blocks it anyway.
   */
  isConfirmDisabled?: boolean;
  onChange: (text: string) => void;
  /** The sheet closes afterwards. */
  onConfirm: () => void;
  onClose: () => void;
  children?: ReactNode;
  testID: string;
}) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const sheet = useRef<BottomSheetRef>(null);
  const close = () => sheet.current?.onCloseBottomSheet();
  const onFirstPress = useFirstPress();
  // Written as a negation so that NaN counts as empty too: "", "0" and "." all disable the button.
  const isEmpty = !(Number(text) > 0);
  // The obstacle wins if both are set: its text is shown, and the figure is not marked as wrong
  // despite the error.
  const problem = obstacle ?? error;
  return (
    <TitledSheet
      ref={sheet}
      title={title}
      goBack={onClose}
      testID={testID}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={close}>
            {strings('controls.cancel')}
          </Button>
          <Button
            isFullWidth
            isDisabled={isEmpty || isConfirmDisabled || problem !== undefined}
            onPress={() =>
              onFirstPress(() => {
                // Runs before the closing starts, so the parent acts on the text that was on
                // display when the button was pressed.
                onConfirm();
                close();
              })
            }
            testID={`${testID}-confirm`}
          >
            {confirmLabel}
          </Button>
        </ButtonRow>
      }
    >
      {/* With larger gaps, the lowest keys would be hidden without any hint. */}
      <View style={tw(isEnlarged ? 'gap-1' : 'gap-4')}>
        <AmountFigure
          text={text}
          prefix={prefix}
          unit={unit}
          hasError={obstacle === undefined && error !== undefined}
          testID={`${testID}-value`}
        />
        <View style={tw('min-h-6')}>
          {problem ? (
            <HelpText severity={HelpTextSeverity.Danger}>{problem}</HelpText>
          ) : (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {note ?? ''}
            </Text>
          )}
        </View>
        {children}
        {quickAmounts ? <QuickAmounts amounts={quickAmounts} /> : null}
        <Keypad value={text} decimals={decimals} onChange={({ value }) => onChange(value)} />
      </View>
    </TitledSheet>
  );
}
