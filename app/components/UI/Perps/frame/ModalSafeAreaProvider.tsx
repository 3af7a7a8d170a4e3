import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

/** Measures anew what the phone's edges take, for content that covers the whole screen and may turn with it. */
export function ModalSafeAreaProvider({ children, testID }: { children: ReactNode; testID?: string }) {
  return (
    <SafeAreaProvider>
      <View style={{ flex: 1 }} testID={testID}>
        {children}
      </View>
    </SafeAreaProvider>
  );
}
