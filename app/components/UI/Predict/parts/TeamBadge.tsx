/*
 * Shows a team's logo in a square of fixed size and falls back to the initial, underlined in the
 * team's colour, when the logo is missing or fails to load. The size is the same in both cases, so
 * the layout does not shift on failure.
 */
import { FontWeight, ImageOrSvg, Text, TextVariant, useTailwind } from '@nembra/design-system';
import type { PredictSportTeam } from '@nembra/predict-controller';
import { memo, useState } from 'react';
import { View } from 'react-native';
import { useSeenColor } from './useSeenColor';

/** A team's logo, or its first letter on its colour. */
export const TeamBadge = memo(function TeamBadge({
  team: { logo, name, color },
  size = 32,
  testID,
}: {
  team: Pick<PredictSportTeam, 'logo' | 'name' | 'color'>;
  size?: number;
  testID?: string;
}) {
  const tw = useTailwind();
  const markColor = useSeenColor(color);
  // Holds the address that failed instead of a flag, so a different logo is tried at once without
  // a reset. The same failed address is not requested again while the badge stays mounted.
  const [failed, setFailed] = useState<string>();
  return (
    <View
      aria-hidden
      testID={testID}
      style={[tw('items-center justify-center overflow-hidden rounded-lg bg-muted'), { width: size, height: size }]}
    >
      {logo && logo !== failed ? (
        <ImageOrSvg
          key={logo}
          src={{ uri: logo }}
          width={size}
          height={size}
          imageProps={{ resizeMode: 'contain' }}
          onError={() => setFailed(logo)}
        />
      ) : (
        <>
          <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
            {name.charAt(0).toUpperCase()}
          </Text>
          {markColor ? (
            <View style={[tw('absolute bottom-0 left-0 right-0 h-1'), { backgroundColor: markColor }]} />
          ) : null}
        </>
      )}
    </View>
  );
});
