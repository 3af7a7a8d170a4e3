import { useThemeColors } from '@nembra/design-system';
import type { ColorValue } from 'react-native';
import Svg, { Path } from 'react-native-svg';

const GLYPHS = {
  currencyBitcoin:
    'M8 5h6a3.5 3.5 0 0 1 0 7H8m0 0h7a3.5 3.5 0 0 1 0 7H8M8 5v14M6 5h2M6 19h2M11 3v2M14 3v2M11 19v2M14 19v2',
  emojiEvents: 'M7 4h10v6a5 5 0 0 1-10 0zM7 6H4v2a3 3 0 0 0 3 3M17 6h3v2a3 3 0 0 1-3 3M12 15v4M8 20h8',
  sportsSoccer:
    'M3 12a9 9 0 1 0 18 0a9 9 0 1 0-18 0M12 8.5l3.3 2.4-1.2 3.9H9.9l-1.2-3.9zM12 8.5V3M15.3 10.9l5.3-1.7M14.1 14.8l3.3 4.5M9.9 14.8l-3.3 4.5M8.7 10.9L3.4 9.2',
} as const;
export type DiscoveryGlyph = keyof typeof GLYPHS;

type GlyphProps = { name: DiscoveryGlyph; size?: number; color?: ColorValue };

/** The icon of a topic. Decorative: the text next to it says the same. */
export function HomepagePredictDiscoveryMaterialGlyph({ name, size = 22, color }: GlyphProps) {
  const colors = useThemeColors();
  return (
    <Svg aria-hidden width={size} height={size} viewBox="0 0 24 24" fill="none">
      <Path
        d={GLYPHS[name]}
        stroke={color ?? colors['icon-default']}
        strokeWidth={1.75}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}
