/*
 * Shows a Moxel's own description beneath its avatar and a title that attributes the words to its
 * makers. The text comes from the localized manifest and passes through `toForeignText` before it
 * is drawn.
 */
import { FontWeight, Text, TextColor, useTailwind } from '@nembra/design-system';
import type { MoxelRecord } from '@nembra/moxel-utils';
import { View } from 'react-native';
import { getLocalizedManifest } from '~/core/Moxels';
import { strings } from '~/locales/i18n';
import { MoxelAvatar } from '../names/MoxelAvatar';
import { useMoxelName } from '../names/useMoxelName';
import { MoxelsSettingsSelectorsIDs as ids } from '../testIds';
import { toForeignText } from '../ui/fitContent';

/** The description that its developers give. */
export function MoxelDescription({ moxel }: { moxel: MoxelRecord }) {
  const tw = useTailwind();
  const name = useMoxelName(moxel.id);
  const description = toForeignText(getLocalizedManifest(moxel).description, 600);
  // An empty description drops the whole card, title included. This return must stay below the
  // hooks, since React needs them to run in the same order on each render.
  if (!description) return null;
  return (
    <View style={tw('gap-2 rounded-xl border border-muted p-4')}>
      <View testID={ids.DESCRIPTION_TITLE} style={tw('flex-row items-center gap-2')}>
        <MoxelAvatar moxelId={moxel.id} size={24} />
        <Text fontWeight={FontWeight.Medium} twClassName="shrink">
          {strings('moxels.makers_say', { name })}
        </Text>
      </View>
      <Text color={TextColor.TextAlternative} testID={ids.DESCRIPTION}>
        {description}
      </Text>
    </View>
  );
}
