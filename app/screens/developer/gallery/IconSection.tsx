/*
 * Draws the design system's icons three ways: one icon in each size, one in each colour, and then
 * the whole set by name. The lists come from the library's own objects, so new icons appear by
 * themselves.
 */
import { Box, Icon, IconColor, IconName, IconSize, Text, TextVariant } from '@nembra/design-system';
import { Sample } from './Sample';

/**
 * The grid puts four icons in a row, each a quarter wide. Names are set at 10 points and kept from
 * growing with the system font size, since long ones have little room.
 */
export function IconSection() {
  return (
    <>
      <Sample name="Sizes" isRow>
        {Object.values(IconSize).map((size) => (
          <Icon key={size} name={IconName.Wallet} size={size} />
        ))}
      </Sample>
      <Sample name="Colours" isRow>
        {Object.values(IconColor).map((color) => (
          <Icon key={color} name={IconName.VerifiedFilled} size={IconSize.Lg} color={color} />
        ))}
      </Sample>
      <Box twClassName="flex-row flex-wrap">
        {Object.values(IconName).map((name) => (
          <Box key={name} twClassName="w-1/4 items-center gap-1 py-3">
            <Icon name={name} size={IconSize.Lg} />
            <Text variant={TextVariant.BodyXs} maxFontSizeMultiplier={1} style={{ fontSize: 10 }}>
              {name}
            </Text>
          </Box>
        ))}
      </Box>
    </>
  );
}
