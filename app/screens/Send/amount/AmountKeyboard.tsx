import { type AppTheme, ButtonBase, useTheme } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { SendAmountSelectorsIDs } from '../testIds';
import { AmountPercentKeypad, type AmountPercentKeypadProps } from './AmountPercentKeypad';

type AmountKeyboardProps = Omit<AmountPercentKeypadProps, 'children'> & {
  /** Stands on the button in place of "Continue". */
  amountError?: string;
  submitDisabled: boolean;
  isSubmitting: boolean;
  onSubmit(): void;
};

/** The keypad, and the button that leads on. */
export function AmountKeyboard({
  amountError,
  submitDisabled,
  isSubmitting,
  onSubmit,
  ...keypad
}: AmountKeyboardProps) {
  const theme = useTheme();
  const fill = getBackgroundColor(theme, amountError, submitDisabled);
  const label = amountError ? theme.colors.error.inverse : theme.colors.background.default;
  return (
    <AmountPercentKeypad {...keypad}>
      <ButtonBase
        isFullWidth
        testID={SendAmountSelectorsIDs.CONTINUE_BUTTON}
        colors={{ fill, fillPressed: theme.colors.text.alternative, label }}
        isDisabled={submitDisabled || amountError !== undefined}
        isLoading={isSubmitting}
        aria-live="polite"
        onPress={onSubmit}
        twClassName="mb-3"
      >
        {amountError ?? strings('send.continue')}
      </ButtonBase>
    </AmountPercentKeypad>
  );
}

export function getBackgroundColor(
  { colors }: AppTheme,
  amountError: string | undefined,
  submitDisabled: boolean,
): string {
  if (amountError) return colors.error.default;
  return submitDisabled ? colors.text.muted : colors.text.default;
}
