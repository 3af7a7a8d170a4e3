import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useRef } from 'react';
import { View } from 'react-native';
import { useExploreActiveTab } from '../tabs/activeTab';
import type { TabName } from '../tabs/tabNames';

/**
 * For what holds live data: it is there only while its tab is in sight. Its place keeps its height meanwhile, so that
 * whoever comes back finds the page where they left it.
 */
export function WhileShown({ tabName, children }: { tabName: TabName; children: ReactNode }) {
  const isFocused = useIsFocused();
  const isShown = useExploreActiveTab() === tabName && isFocused;
  const height = useRef(0);
  if (!isShown) return <View style={{ height: height.current }} />;
  return (
    <View
      onLayout={({ nativeEvent }) => {
        if (nativeEvent.layout.height > 0) height.current = nativeEvent.layout.height;
      }}
    >
      {children}
    </View>
  );
}
