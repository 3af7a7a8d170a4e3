/*
 * Draws one developer option: a heading, an explanation and a full-width button. It keeps no state
 * and leaves the action to its caller.
 */
import { Button, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

export type DeveloperButtonProps = {
  title: string;
  description: string;
  buttonLabel: string;
  /**
   * The result is ignored, so an asynchronous handler has to deal with its own errors.
   */
  onPress: () => void;
  /**
   * Goes to the button, not to the view around it.
   */
  testID?: string;
};

export function DeveloperButton({ title, description, buttonLabel, onPress, testID }: DeveloperButtonProps) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-2')}>
      <Text variant={TextVariant.HeadingLg}>{title}</Text>
      <Text color={TextColor.TextAlternative}>{description}</Text>
      <Button variant="secondary" isFullWidth onPress={onPress} testID={testID}>
        {buttonLabel}
      </Button>
    </View>
  );
}
