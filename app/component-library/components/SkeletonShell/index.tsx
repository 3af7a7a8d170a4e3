import type { ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

const INSETS = { paddingHorizontal: 16, paddingVertical: 12 };

/** Wraps the `Skeleton`s of a loading section, and announces it to screen readers once instead of for each of them. */
export function SkeletonShell({ children, testID }: { children: ReactNode; testID?: string }) {
  return (
    <View
      accessible
      role="progressbar"
      aria-busy
      aria-label={strings('controls.loading')}
      testID={testID}
      style={INSETS}
    >
      {children}
    </View>
  );
}
