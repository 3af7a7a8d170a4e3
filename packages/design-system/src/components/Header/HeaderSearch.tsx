/*
 * Lays out a search field in a row with at most one button: a back arrow before it or a cancel
 * button after it. The variant decides which button is possible, and the button appears only if
 * its callback is given too. The search text belongs to the caller, who passes `value` and
 * receives changes through `onChangeText`.
 */
import { View, type ViewProps } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { useControlWords } from '../../controlWords';
import { ButtonIcon } from '../Button/ButtonIcon';
import { TextButton } from '../Button/TextButton';
import type { InputProps } from '../Input/Input';
import { SearchTextField } from '../Input/SearchTextField';
import { useInsets } from '../useInsets';
import { barTop } from './topBar';

export const HeaderSearchVariant = { Screen: 'screen', Inline: 'inline' } as const;
export type HeaderSearchVariant = (typeof HeaderSearchVariant)[keyof typeof HeaderSearchVariant];

export type HeaderSearchProps = ViewProps & {
  /** `Screen` has a back arrow, `Inline` a text button that ends the search. */
  variant?: HeaderSearchVariant;
  value: string;
  onChangeText: (text: string) => void;
  placeholder: string;
  /**
   * Used by the `Screen` variant alone; `Inline` ignores it.
   */
  onBack?: () => void;
  /**
   * Used by the `Inline` variant alone; `Screen` ignores it.
   */
  onCancel?: () => void;
  /**
   * Moves the bar down by the top inset, but by at least 36 points: an inset of 20 gives 36, and
   * one of 47 gives 47.
   */
  includesTopInset?: boolean;
  /**
   * Spread last onto the field, so it can replace `value`, `onChangeText` and `placeholder`. A
   * `twClassName` in it replaces `flex-1`, which makes the field fill the row.
   */
  inputProps?: Partial<InputProps>;
  twClassName?: string;
};

export function HeaderSearch({
  variant = HeaderSearchVariant.Screen,
  value,
  onChangeText,
  placeholder,
  onBack,
  onCancel,
  includesTopInset = false,
  inputProps,
  twClassName,
  style,
  ...props
}: HeaderSearchProps) {
  const tw = useTailwind();
  const words = useControlWords();
  const { top } = useInsets();
  return (
    <View
      {...props}
      style={[
        tw('flex-row items-center gap-3 px-6', twClassName),
        includesTopInset && { marginTop: barTop(top) },
        style,
      ]}
    >
      {variant === HeaderSearchVariant.Screen && onBack ? (
        <ButtonIcon iconName="Arrow2Left" accessibilityLabel={words.back} onPress={onBack} twClassName="-ml-2" />
      ) : null}
      <SearchTextField
        value={value}
        onChangeText={onChangeText}
        placeholder={placeholder}
        twClassName="flex-1"
        {...inputProps}
      />
      {variant === HeaderSearchVariant.Inline && onCancel ? (
        <TextButton onPress={onCancel}>{words.cancel}</TextButton>
      ) : null}
    </View>
  );
}
