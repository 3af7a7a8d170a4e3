import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

/** Measures the safe area again, for content that covers the whole screen and may rotate with it. */
export function ModalSafeAreaProvider({ children, testID }: { children: ReactNode; testID?: string }) {
  return (
    <SafeAreaProvider>
      <View style={{ flex: 1 }} testID={testID}>
        {children}
      </View>
    </SafeAreaProvider>
  );
}
