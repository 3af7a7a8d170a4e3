/*
 * Puts together the settings screen of the Moxel named in the route parameters and carries out its
 * removal. The record and permissions come from the store and feed the detail, description and
 * permission sections, while the Moxel's accounts are loaded asynchronously. Those accounts decide
 * how removal is confirmed: a plain alert if there are none, or a sheet that asks for the name.
 * Both paths end in the same `remove` function, which calls the controller through the messenger
 * and leaves the screen on success.
 */
import {
  BannerAlert,
  Button,
  Icon,
  IconColor,
  ListItem,
  Screen,
  SectionHeader,
  Text,
  TextColor,
  ToastSeverity,
  toast,
  useTailwind,
} from '@nembra/design-system';
import { MoxelEndowments } from '@nembra/moxel-utils';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { useMessenger, withMessenger } from '~/contexts/messengers';
import { defineAllowedRouteCapabilities } from '~/core/Engine';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { selectMoxel, selectMoxelPermissions } from '~/selectors/moxels';
import type { RootState } from '~/store/types';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { useMoxelName } from '../names/useMoxelName';
import { openMoxelPage } from '../openMoxelPage';
import { MoxelsSettingsSelectorsIDs as ids } from '../testIds';
import { toForeignText } from '../ui/fitContent';
import { getAccountsByMoxelId } from './getAccountsByMoxelId';
import { KeyringMoxelRemovalWarning } from './KeyringMoxelRemovalWarning';
import { MoxelDescription } from './MoxelDescription';
import { MoxelDetails } from './MoxelDetails';
import { MoxelPermissions } from './MoxelPermissions';

/**
 * Names the one action that `remove` calls through the messenger. A further messenger call in this
 * screen belongs in this list too.
 */
export const ALLOWED_CAPABILITIES = defineAllowedRouteCapabilities({
  actions: ['MoxelController:removeMoxel'],
  events: [],
});

/** The settings of one Moxel, with a button to remove it. */
export function MoxelSettings() {
  const tw = useTailwind();
  const { moxelId } = useParams<RouteParams[typeof RouteNames.MOXELS.MOXEL_SETTINGS]>();
  const { goBack } = useNavigation();
  const messenger = useMessenger();
  const moxel = useSelector((state: RootState) => selectMoxel(state, moxelId));
  const permissions = useSelector((state: RootState) => selectMoxelPermissions(state, moxelId));
  const name = useMoxelName(moxelId);
  // No keyring for this Moxel gives an empty list, whereas any other failure is rethrown by the
  // loader. The two must stay distinct: an empty list permits the plain alert, while an undefined
  // value keeps the remove button disabled, so accounts are not lost without notice.
  const accounts = useAsyncResult(() => getAccountsByMoxelId(moxelId), [moxelId]);
  const [isWarning, setIsWarning] = useState(false);
  const [isRemoving, setIsRemoving] = useState(false);

  // Reached from the alert and from the warning sheet, so it closes the sheet first; after the
  // alert that changes nothing.
  const remove = async () => {
    setIsWarning(false);
    setIsRemoving(true);
    try {
      await messenger.call('MoxelController:removeMoxel', moxelId);
      // `name` was captured when this handler was created, so the toast can still name the Moxel
      // after its record has gone.
      toast({ title: strings('moxels.removed', { name }) });
      goBack();
    } catch (error) {
      AppLogger.error(error, 'A Moxel could not be removed');
      toast({ title: strings('moxels.remove_failed', { name }), severity: ToastSeverity.Danger });
      // Reset only on failure, to allow another try. After success the button keeps its loading
      // state while the screen is being left.
      setIsRemoving(false);
    }
  };
  const askToRemove = () => {
    // With two accounts the sheet opens and this function ends; with an empty list it falls
    // through to the alert.
    if (accounts.value?.length) {
      setIsWarning(true);
      return;
    }
    showAlert({
      title: strings('moxels.remove_title', { name }),
      message: strings('moxels.remove_note'),
      buttons: [
        { text: strings('controls.cancel'), style: 'cancel' },
        { text: strings('moxels.remove'), style: 'destructive', onPress: remove },
      ],
    });
  };

  // The record may be undefined, for instance once removal has taken it from the store; the screen
  // then keeps its back button but shows neither content nor footer. The warning sheet is a
  // sibling of `Screen`, outside its scrolling content.
  return (
    <View style={tw('flex-1')}>
      <Screen
        onBack={goBack}
        backButtonProps={{ testID: ids.BACK }}
        scrollTestID={ids.SCROLL}
        footer={
          moxel?.removable ? (
            <Button
              size="lg"
              variant="secondary"
              isDanger
              isFullWidth
              isLoading={isRemoving}
              isDisabled={accounts.value === undefined}
              onPress={askToRemove}
              testID={ids.REMOVE}
            >
              {strings('moxels.remove_this')}
            </Button>
          ) : undefined
        }
      >
        {moxel ? (
          <View testID={ids.HEADER} style={tw('gap-6 pt-2')}>
            <MoxelDetails moxel={moxel} />
            {moxel.blocked ? (
              <BannerAlert
                severity="danger"
                title={strings('moxels.blocked')}
                description={toForeignText(moxel.blockInformation?.explanation ?? '', 400) || undefined}
              />
            ) : null}
            <MoxelDescription moxel={moxel} />
            {moxel.enabled ? <OwnPages moxelId={moxelId} permissions={permissions} /> : null}
            <MoxelPermissions permissions={permissions} />
            {accounts.error ? <Text color={TextColor.TextAlternative}>{strings('moxels.accounts_unread')}</Text> : null}
          </View>
        ) : null}
      </Screen>
      {isWarning && accounts.value ? (
        <KeyringMoxelRemovalWarning
          name={name}
          accounts={accounts.value}
          onContinue={remove}
          onClose={() => setIsWarning(false)}
        />
      ) : null}
    </View>
  );
}

/**
 * The route table registers this wrapped component, not the bare `MoxelSettings`, so that the
 * capabilities above accompany it.
 */
export const MoxelSettingsScreen = withMessenger(MoxelSettings, { capabilities: ALLOWED_CAPABILITIES });

/**
 * Ties each page to the permission that reveals it; the array order is the display order. `as
 * const` keeps the page names and label keys as literal types.
 */
const PAGES = [
  { page: 'home', permission: MoxelEndowments.HomePage, label: 'moxels.own_page', iconName: 'Home' },
  { page: 'settings', permission: MoxelEndowments.SettingsPage, label: 'moxels.own_settings', iconName: 'Setting' },
] as const;

function OwnPages({ moxelId, permissions }: { moxelId: string; permissions: object }) {
  // Only the presence of the key counts, not its value. If just the `HomePage` permission is held,
  // one row remains; with neither, the section and its title are left out.
  const pages = PAGES.filter(({ permission }) => Object.hasOwn(permissions, permission));
  if (pages.length === 0) return null;
  return (
    <View>
      <SectionHeader title={strings('moxels.own_pages')} />
      {pages.map(({ page, label, iconName }) => (
        <ListItem
          key={page}
          variant="one-line"
          startAccessory={<Icon name={iconName} color={IconColor.IconAlternative} />}
          title={strings(label)}
          onPress={() => openMoxelPage(moxelId, page)}
          endAccessory={<Icon name="ArrowRight" color={IconColor.IconAlternative} />}
        />
      ))}
    </View>
  );
}
