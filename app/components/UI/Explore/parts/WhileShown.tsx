import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useRef } from 'react';
import { View } from 'react-native';
import { useExploreActiveTab } from '../tabs/activeTab';
import type { TabName } from '../tabs/tabNames';

/**
 * Renders content with live data only while its tab is open. Meanwhile its space keeps its height, so that the scroll
 * position stays.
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
