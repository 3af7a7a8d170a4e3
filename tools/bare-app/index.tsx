import { registerRootComponent } from 'expo';
import { useState } from 'react';
import { Pressable, Text } from 'react-native';

/** The smallest app of this runtime that answers a press. The wallet's start is compared with it. */
function Bare() {
  const [presses, setPresses] = useState(0);
  return (
    <Pressable testID="press" onPress={() => setPresses(presses + 1)}>
      <Text testID="answer">{presses}</Text>
    </Pressable>
  );
}

registerRootComponent(Bare);
