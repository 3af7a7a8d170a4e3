import { Screen, Text, TextVariant } from '@nembra/design-system';
import { useState } from 'react';
import { Pressable } from 'react-native';

/** All there is to see until the wallet has its screens. */
export function FirstScreen() {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <Screen>
      <Pressable accessibilityRole="button" testID="app-name" onPress={() => setIsOpen(!isOpen)}>
        <Text variant={TextVariant.PageHeading}>{isOpen ? 'Your keys stay on your phone.' : 'Vornel'}</Text>
      </Pressable>
    </Screen>
  );
}
