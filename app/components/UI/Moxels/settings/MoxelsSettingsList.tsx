/*
 * Lists the Moxels chosen by `selectShownMoxels`, or an empty state when there are none. Each row
 * works out its own name and status, and a press passes the Moxel's ID as a route parameter to the
 * settings screen, which reads the record from the store itself.
 */
import { Icon, IconColor, ListItem, Screen, TabEmptyState, Text, TextColor, useTailwind } from '@nembra/design-system';
import type { MoxelRecord } from '@nembra/moxel-utils';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { stripMoxelPrefix } from '~/core/Moxels';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectShownMoxels } from '~/selectors/moxels';
import { MoxelAvatar } from '../names/MoxelAvatar';
import { useMoxelName } from '../names/useMoxelName';
import { MoxelsSettingsSelectorsIDs as ids } from '../testIds';

/** The installed Moxels. A press opens a Moxel's settings. */
export function MoxelsSettingsList() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const moxels = useSelector(selectShownMoxels);
  return (
    <Screen onBack={goBack} backButtonProps={{ testID: ids.LIST_BACK }}>
      <View testID={ids.LIST_HEADER}>
        <PageTitle title={strings('moxels.title')} />
      </View>
      {moxels.length > 0 ? (
        <View style={tw('gap-2')}>
          <Text color={TextColor.TextAlternative}>{strings('moxels.list_note')}</Text>
          {moxels.map((moxel) => (
            <MoxelElement key={moxel.id} moxel={moxel} />
          ))}
        </View>
      ) : (
        <View style={tw('items-center pt-10')}>
          <TabEmptyState description={strings('moxels.none')} />
        </View>
      )}
    </Screen>
  );
}

/**
 * A separate component because `useMoxelName` is a hook and must not be called inside the list's
 * `map` callback, where the number of calls would change with the list.
 */
export function MoxelElement({ moxel }: { moxel: MoxelRecord }) {
  const { navigate } = useNavigation<NavigationReference>();
  const name = useMoxelName(moxel.id);
  // Blocked takes precedence over disabled, so a Moxel that is both shows the blocked text. An
  // enabled, unblocked one gives undefined, and `??` below then shows its ID without the prefix.
  const state = moxel.blocked ? strings('moxels.blocked') : moxel.enabled ? undefined : strings('moxels.off');
  return (
    <ListItem
      testID={ids.ELEMENT}
      avatar={<MoxelAvatar moxelId={moxel.id} />}
      title={name}
      description={state ?? stripMoxelPrefix(moxel.id)}
      onPress={() => navigate(RouteNames.MOXELS.MOXEL_SETTINGS, { moxelId: moxel.id })}
      endAccessory={<Icon name="ArrowRight" color={IconColor.IconAlternative} />}
    />
  );
}
