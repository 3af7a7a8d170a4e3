import { useThemeColors } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

export const InfoRowDividerVariant = { Default: 'default', Large: 'large' } as const;
export type InfoRowDividerVariant = (typeof InfoRowDividerVariant)[keyof typeof InfoRowDividerVariant];

/** A group of related rows, separated from the next group by a thin line. */
export function InfoSection({ children, testID = 'info-section' }: { children: ReactNode; testID?: string }) {
  return <View testID={testID}>{children}</View>;
}

export function InfoRowDivider({ variant }: { variant?: InfoRowDividerVariant }) {
  const colors = useThemeColors();
  const isLarge = variant === InfoRowDividerVariant.Large;
  const backgroundColor = colors[isLarge ? 'background-muted' : 'border-muted'];
  return <View style={{ height: isLarge ? 2 : 1, marginVertical: 12, backgroundColor }} />;
}
