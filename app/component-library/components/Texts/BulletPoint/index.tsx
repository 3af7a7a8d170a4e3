import { Box, Text, TextColor } from '@nembra/design-system';

/** An item of a bullet list. Its further lines are indented like the first. */
export function BulletPoint({ children, testID }: { children: string; testID?: string }) {
  return (
    <Box twClassName="flex-row gap-2" testID={testID}>
      <Text color={TextColor.TextAlternative} aria-hidden>
        •
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="flex-1">
        {children}
      </Text>
    </Box>
  );
}
