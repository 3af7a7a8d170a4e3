import { Box, type BoxProps } from '@nembra/design-system';

/** A part of a screen, on the gutter. */
export function SectionRow({ children, testID, gap }: Pick<BoxProps, 'children' | 'testID' | 'gap'>) {
  return (
    <Box paddingHorizontal={4} gap={gap} testID={testID}>
      {children}
    </Box>
  );
}
