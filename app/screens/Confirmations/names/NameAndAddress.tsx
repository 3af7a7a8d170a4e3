import { FontFamily, Text, TextVariant, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import { renderShortAddress, toFormattedAddress } from '@nembra/primitives';
import type { ReactNode } from 'react';
import { View } from 'react-native';

/** An account's name with its shortened address beside it, or below when there is no room. */
export function NameAndAddress({ address, children }: { address?: string; children: ReactNode }) {
  const tw = useTailwind();
  const isStacked = useIsTextEnlarged();
  return (
    <View style={tw('flex-1', !isStacked && 'flex-row items-center gap-4')}>
      {/* In a full-width line, a right-to-left name would move to the far end. */}
      <View style={tw('items-start', !isStacked && 'flex-1')}>{children}</View>
      {address ? (
        <Text variant={TextVariant.BodySm} fontFamily={FontFamily.Mono}>
          {renderShortAddress(toFormattedAddress(address))}
        </Text>
      ) : null}
    </View>
  );
}
