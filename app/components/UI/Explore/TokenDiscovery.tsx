import { Text, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

export function TokenDiscovery() {
  const tw = useTailwind();
  return (
    <View style={tw('flex-1 items-center justify-center bg-default')}>
      <Text>Token Discovery placeholder</Text>
    </View>
  );
}
