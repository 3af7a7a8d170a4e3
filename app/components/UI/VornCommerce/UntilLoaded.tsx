import { Skeleton, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import type { CommerceProps } from './types';

type UntilLoadedProps = Pick<CommerceProps, 'workflows' | 'isConnected'> & { children: ReactNode };

/** Hides its children until open orders and redemptions have loaded, so that no second one is started. */
export function UntilLoaded({ workflows, isConnected, children }: UntilLoadedProps) {
  const tw = useTailwind();
  if (workflows.isLoaded || !isConnected) return children;
  if (workflows.error) return null;
  return (
    <View style={tw('gap-4')}>
      <Skeleton height={28} />
      <Skeleton height={124} />
      <Skeleton height={56} />
    </View>
  );
}
