/*
 * Shows a Moxel's avatar beside its name and its id without the prefix, followed by a version if
 * one is known. The name and the fallback version come from the store, so the heading also works
 * for a Moxel that is not there yet.
 */
import { FontFamily, FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { stripMoxelPrefix } from '~/core/Moxels';
import { strings } from '~/locales/i18n';
import { selectMoxel } from '~/selectors/moxels';
import type { RootState } from '~/store/types';
import { MoxelAvatar } from './MoxelAvatar';
import { useMoxelName } from './useMoxelName';

/** Identifies a Moxel: the name that it gives itself, and its real source. */
export function MoxelHeading({ moxelId, version }: { moxelId: string; version?: string }) {
  const tw = useTailwind();
  const name = useMoxelName(moxelId);
  // Undefined means that the store has no such Moxel, and then the name line is left out.
  const known = useSelector((state: RootState) => selectMoxel(state, moxelId));
  // The caller's version wins: with 1.4.0 passed and 1.2.0 stored, the heading shows 1.4.0.
  const shownVersion = version ?? known?.version;
  return (
    <View style={tw('flex-row items-center gap-4')}>
      <MoxelAvatar moxelId={moxelId} size={48} />
      <View style={tw('flex-1')}>
        {/* A Moxel that is not installed has only the id that the site gave. */}
        {known ? (
          <Text fontWeight={FontWeight.Medium} numberOfLines={1}>
            {name}
          </Text>
        ) : null}
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} fontFamily={FontFamily.Mono}>
            {stripMoxelPrefix(moxelId)}
          </Text>
          {shownVersion ? strings('moxels.version_after_id', { version: shownVersion }) : null}
        </Text>
      </View>
    </View>
  );
}
