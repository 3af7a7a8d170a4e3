import { FontFamily, Text, TextVariant, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import { renderShortAddress, toFormattedAddress } from '@nembra/primitives';
import type { ReactNode } from 'react';
import { View } from 'react-native';

/** The lines that name an account, and the two ends of its address beside them, or below when there is no room. */
export function NameAndAddress({ address, children }: { address?: string; children: ReactNode }) {
  const tw = useTailwind();
  const isStacked = useIsTextEnlarged();
  return (
    <View style={tw('flex-1', !isStacked && 'flex-row items-center gap-4')}>
      {/* A name that runs from right to left would go to the far end of a line as wide as the row. */}
      <View style={tw('items-start', !isStacked && 'flex-1')}>{children}</View>
      {address ? (
        <Text variant={TextVariant.BodySm} fontFamily={FontFamily.Mono}>
          {renderShortAddress(toFormattedAddress(address))}
        </Text>
      ) : null}
    </View>
  );
}
