/*
 * Puts a small caption over its children and lays them out below it, stacked by default or as a
 * wrapping line when isRow is set.
 */
import { Box, Text, TextColor, TextVariant } from '@nembra/design-system';
import { Children, type ReactNode } from 'react';

/** One component in one state, with the state's name above it. */
export function Sample({ name, isRow, children }: { name: string; isRow?: boolean; children: ReactNode }) {
  // In a row each direct child gets its own Box. A fragment counts as one child, and a null child
  // still takes up an empty Box and its gap.
  return (
    <Box marginBottom={6}>
      <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative} twClassName="mb-2">
        {name}
      </Text>
      {isRow ? (
        <Box twClassName="flex-row flex-wrap items-center gap-3">
          {Children.map(children, (child) => (
            <Box>{child}</Box>
          ))}
        </Box>
      ) : (
        <Box gap={3}>{children}</Box>
      )}
    </Box>
  );
}
