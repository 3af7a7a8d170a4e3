/*
 * Lists the current theme's colours as a swatch beside its key, read through a hook so the list
 * follows the theme.
 */
import { Box, Text, TextVariant, useThemeColors } from '@nembra/design-system';

export function ColorSection() {
  return Object.entries(useThemeColors()).map(([key, color]) => (
    <Box key={key} twClassName="flex-row items-center gap-3 py-1">
      <Box twClassName="h-8 w-16 rounded-lg border border-border-muted" style={{ backgroundColor: color }} />
      <Text variant={TextVariant.BodySm}>{key}</Text>
    </Box>
  ));
}
