/*
 * Draws a pill's glyph either as a plain icon or in white on a coloured disc.
 */
import { GlyphDrawing, Icon, IconColor, IconSize } from '@nembra/design-system';
import { View } from 'react-native';
import {
  type DiscoveryPillId,
  HOMEPAGE_DISCOVERY_PILL_COLOR_ICON_SOURCES,
  HOMEPAGE_DISCOVERY_PILL_GRAY_ICONS,
} from './pills';

/**
 * Half of it is the corner radius, 16, which turns the square into a circle.
 */
const COLOR_SIZE = 32;

export function HomepageDiscoveryPillIcon({ pillId, iconStyle }: { pillId: DiscoveryPillId; iconStyle?: string }) {
  const name = HOMEPAGE_DISCOVERY_PILL_GRAY_ICONS[pillId];
  // Any style other than 'color', undefined included, gets the plain icon.
  if (iconStyle !== 'color') return <Icon name={name} size={IconSize.Lg} color={IconColor.IconAlternative} />;
  return (
    <View
      accessibilityIgnoresInvertColors
      style={{
        width: COLOR_SIZE,
        height: COLOR_SIZE,
        borderRadius: COLOR_SIZE / 2,
        alignItems: 'center',
        justifyContent: 'center',
        backgroundColor: HOMEPAGE_DISCOVERY_PILL_COLOR_ICON_SOURCES[pillId],
      }}
    >
      <GlyphDrawing name={name} size={18} color="#FFFFFF" />
    </View>
  );
}
