import { registerRootComponent } from 'expo';
import { useState } from 'react';
import { Pressable, Text } from 'react-native';

/** The least that this runtime can draw and that answers a press: the measure for the wallet's own start. */
function Bare() {
  const [presses, setPresses] = useState(0);
  return (
    <Pressable testID="press" onPress={() => setPresses(presses + 1)}>
      <Text testID="answer">{presses}</Text>
    </Pressable>
  );
}

registerRootComponent(Bare);
