import { Box, Text, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

/** One numbered step of the instructions. */
export function Points({ number, children }: { number: number; children: ReactNode }) {
  const tw = useTailwind();
  return (
    <Box twClassName="flex-row gap-3 py-3">
      <View style={tw('h-6 w-6 items-center justify-center rounded-full bg-muted')}>
        <Text variant={TextVariant.BodySm}>{number}</Text>
      </View>
      <Text twClassName="flex-1">{children}</Text>
    </Box>
  );
}
