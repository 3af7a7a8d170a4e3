/*
 * Draws the summary card of one Moxel and lets the user turn it on or off. The record comes in as
 * a prop, while permissions and connected origins are read from the store by its ID. The switch
 * calls the controller and keeps no on/off state of its own: its position follows `moxel.enabled`,
 * so it moves once a changed record arrives.
 */
import { KeyValueRow, Switch, Text, TextVariant, ToastSeverity, toast, useTailwind } from '@nembra/design-system';
import type { MoxelRecord } from '@nembra/moxel-utils';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { describeOrigin } from '~/screens/Confirmations';
import { selectConnectedOrigins, selectMoxelPermissions } from '~/selectors/moxels';
import type { RootState } from '~/store/types';
import { MoxelHeading } from '../names/MoxelHeading';
import { useMoxelName } from '../names/useMoxelName';
import { MoxelsSettingsSelectorsIDs as ids } from '../testIds';
import { formatDay } from './formatDay';

/** The Moxel's name, source and version, with a switch to disable it. */
export function MoxelDetails({ moxel }: { moxel: MoxelRecord }) {
  const tw = useTailwind();
  const name = useMoxelName(moxel.id);
  const permissions = useSelector((state: RootState) => selectMoxelPermissions(state, moxel.id));
  const origins = useSelector((state: RootState) => selectConnectedOrigins(state, moxel.id));
  const [isChanging, setIsChanging] = useState(false);
  // The earliest grant date stands in for the installation date: grants at 300, 100 and 200 give
  // 100. Without permissions `Math.min()` returns Infinity, and the `Number.isFinite` check below
  // then leaves the row out.
  const installedAt = Math.min(...Object.values(permissions).map(({ date }) => date));

  // `isChanging` locks the switch until the call settles, so a second change cannot overlap the
  // first. The `finally` unlocks it after a failure as well, and the user can try again.
  const change = async (isOn: boolean) => {
    setIsChanging(true);
    try {
      const { MoxelController } = Engine.context;
      if (isOn) MoxelController.enableMoxel(moxel.id);
      else await MoxelController.disableMoxel(moxel.id);
    } catch {
      toast({ title: strings('moxels.switch_failed', { name }), severity: ToastSeverity.Danger });
    } finally {
      setIsChanging(false);
    }
  };
  // The switch is also locked for a blocked Moxel and for one that is not removable. In the origin
  // row, being preinstalled takes precedence over any connected origins; with no origins the join
  // gives an empty string, and `||` replaces it with the text for nobody.
  return (
    <View style={tw('gap-2 rounded-xl border border-muted p-4')}>
      <View testID={ids.CELL}>
        <MoxelHeading moxelId={moxel.id} />
      </View>
      <View style={tw('min-h-11 flex-row items-center justify-between')}>
        <Text>{strings('moxels.enabled')}</Text>
        <Switch
          testID={ids.SWITCH}
          accessibilityLabel={strings('moxels.enabled')}
          isOn={moxel.enabled}
          isDisabled={isChanging || moxel.blocked || !moxel.removable}
          onValueChange={change}
        />
      </View>
      <KeyValueRow keyLabel={strings('moxels.version')} value={<MoxelVersionBadge version={moxel.version} />} />
      <KeyValueRow
        testID={ids.INSTALL_ORIGIN}
        keyLabel={strings('moxels.connected_to')}
        value={
          moxel.preinstalled
            ? strings('moxels.comes_with_wallet')
            : origins.map(describeOrigin).join(', ') || strings('moxels.nobody')
        }
      />
      {Number.isFinite(installedAt) ? (
        <KeyValueRow
          testID={ids.INSTALL_DATE}
          keyLabel={strings('moxels.installed_on')}
          value={formatDay(installedAt)}
        />
      ) : null}
    </View>
  );
}

export function MoxelVersionBadge({ version }: { version: string }) {
  const tw = useTailwind();
  return (
    <View testID={ids.VERSION} style={tw('rounded-full bg-muted px-3 py-1')}>
      <Text variant={TextVariant.BodySm} testID={ids.VERSION_VALUE}>
        {version}
      </Text>
    </View>
  );
}
