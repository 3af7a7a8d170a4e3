import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';

export function App() {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <View style={{ flex: 1, alignItems: 'center', justifyContent: 'center' }}>
      <Pressable accessibilityRole="button" testID="app-name" onPress={() => setIsOpen(!isOpen)}>
        <Text>{isOpen ? 'Your keys stay on your phone.' : 'Vornel'}</Text>
      </Pressable>
    </View>
  );
}
