/*
 * Wraps Input as a controlled search field. The caller holds the text, and both typing and the
 * clear button report through the same onChangeText. The clear button exists only while value is
 * not empty.
 */
import { useControlWords } from '../../controlWords';
import { ButtonIcon, ButtonIconSize } from '../Button/ButtonIcon';
import { Icon } from '../Icon/Icon';
import { IconColor } from '../Icon/types';
import { Input, type InputProps } from './Input';

export type SearchTextFieldProps = InputProps & {
  value: string;
  onChangeText: (text: string) => void;
  placeholder: string;
};

/**
 * The remaining props are spread last, so a caller can replace the defaults set here. Passing
 * endAccessory therefore also removes the clear button.
 */
export function SearchTextField({ value, onChangeText, placeholder, ...props }: SearchTextFieldProps) {
  const words = useControlWords();
  return (
    <Input
      value={value}
      onChangeText={onChangeText}
      placeholder={placeholder}
      accessibilityLabel={placeholder}
      autoCorrect={false}
      autoCapitalize="none"
      returnKeyType="search"
      startAccessory={<Icon name="Search" color={IconColor.IconAlternative} />}
      endAccessory={
        value ? (
          <ButtonIcon
            iconName="Close"
            size={ButtonIconSize.Sm}
            accessibilityLabel={words.clear}
            onPress={() => onChangeText('')}
          />
        ) : null
      }
      {...props}
    />
  );
}
