/*
 * Draws a rounded square of the given size with the Moxel's icon, or with a letter of its name
 * while there is no icon.
 */
import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { MoxelUIImage } from '../ui/components/MoxelUIImage';
import { useMoxelIcon } from './useMoxelIcon';
import { useMoxelName } from './useMoxelName';

/** The Moxel's icon, or its first letter. */
export function MoxelAvatar({ moxelId, size = 40 }: { moxelId: string; size?: number }) {
  const tw = useTailwind();
  const icon = useMoxelIcon(moxelId);
  const name = useMoxelName(moxelId);
  // A size of 48 gives a radius of 12.
  const radius = Math.round(size / 4);
  if (icon) return <MoxelUIImage value={icon} width={size} height={size} borderRadius={radius} />;
  const [letter = '?'] = name.replace(/[^\p{L}\p{N}]/gu, '');
  return (
    <View
      aria-hidden
      style={[tw('items-center justify-center bg-muted'), { width: size, height: size, borderRadius: radius }]}
    >
      <Text variant={size > 32 ? TextVariant.HeadingSm : TextVariant.BodySm} color={TextColor.TextAlternative}>
        {letter.toUpperCase()}
      </Text>
    </View>
  );
}
