import { Box, type BoxProps } from '@nembra/design-system';

/** A section of a screen, with the usual side margins. */
export function SectionRow({ children, testID, gap }: Pick<BoxProps, 'children' | 'testID' | 'gap'>) {
  return (
    <Box paddingHorizontal={4} gap={gap} testID={testID}>
      {children}
    </Box>
  );
}
