import { type AppTheme, ButtonBase, useTheme } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { AmountPercentKeypad, type AmountPercentKeypadProps } from './AmountPercentKeypad';
import { AmountEntrySelectorsIDs } from './testIds';

type AmountKeyboardProps = Omit<AmountPercentKeypadProps, 'children'> & {
  /** Defaults to "Continue". */
  submitLabel?: string;
  /** Replaces the button's label, and disables the button. */
  amountError?: string;
  submitDisabled: boolean;
  isSubmitting?: boolean;
  onSubmit(): void;
};

/** The keypad, with a button to continue. */
export function AmountKeyboard({
  submitLabel = strings('amount_entry.continue'),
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
        testID={AmountEntrySelectorsIDs.CONTINUE_BUTTON}
        colors={{ fill, fillPressed: theme.colors.text.alternative, label }}
        isDisabled={submitDisabled || amountError !== undefined}
        isLoading={isSubmitting}
        aria-live="polite"
        onPress={onSubmit}
        twClassName="mb-3"
      >
        {amountError ?? submitLabel}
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
