/*
 * Shows what a site has been granted and lets the user edit or revoke it. The editors hand their
 * choice to `setDraft` from `useConnection`, and `connection.update()` applies it. Revoking is
 * left to a sheet of its own; once the site holds nothing any more, an effect here notices and
 * closes this sheet. A single `screen` state decides which editor lies on top. A site without a
 * connection can still have content here, because its callable moxels are listed separately.
 */
import {
  AvatarAccount,
  BottomSheet,
  type BottomSheetRef,
  Button,
  ButtonIcon,
  toast,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { useSelector } from 'react-redux';
import { PermissionsSummary, SiteHeading } from '~/components/UI/PermissionsSummary';
import { ConnectedAccountsSelectorsIDs as ids } from '~/components/UI/PermissionsSummary/testIds';
import { SDKSelectorsIDs } from '~/components/UI/SDK/testIds';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { getAvatarAccountVariant } from '~/screens/Accounts';
import { OriginTag } from '~/screens/Confirmations';
import { selectAvatarAccountType } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';
import { createNavigationDetails, useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { endTrace, TraceName, trace } from '~/util/trace';
import { AccountsSelector } from './AccountsSelector';
import { CallableMoxels } from './CallableMoxels';
import { NetworkConnectMultiSelector } from './NetworkConnectMultiSelector';
import { SiteNetworkSheet } from './SiteNetworkSheet';
import { useCallableMoxels } from './useCallableMoxels';
import { useConnection } from './useConnection';
import { useSite } from './useSite';

/** Opens a site's permissions: `navigation.navigate(...createAccountPermissionsNavDetails({ hostInfo }))`. */
export const createAccountPermissionsNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.ACCOUNT_PERMISSIONS,
);
const createRevokeNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.REVOKE_ALL_ACCOUNT_PERMISSIONS,
);

const createDetailsNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.CONNECTION_DETAILS,
);
const getDetails = (origin: string) => ({ hostInfo: { metadata: { origin } }, connectionDateTime: Date.now() });

/**
 * `Connected` means that no editor is open, not that the site is connected; each of the other
 * values puts one sheet on top.
 */
const AccountPermissionsScreens = {
  Connected: 'Connected',
  EditAccountsPermissions: 'EditAccountsPermissions',
  ConnectMoreNetworks: 'ConnectMoreNetworks',
  ChooseFromPermittedNetworks: 'ChooseFromPermittedNetworks',
} as const;
type AccountPermissionsScreens = (typeof AccountPermissionsScreens)[keyof typeof AccountPermissionsScreens];

/**
 * Reads the origin from the route and hands over to `PermissionsSheet`, whose hooks therefore run
 * only with a non-empty origin.
 */
export function AccountPermissions() {
  const { origin } = useParams<RouteParams[typeof RouteNames.SHEET.ACCOUNT_PERMISSIONS]>().hostInfo.metadata;
  // Wrapped as an effect event, so that the effect runs again for a new origin but not for a new
  // close function.
  const closeAtOnce = useEffectEvent(useCloseScreen());
  useEffect(() => {
    // An empty browser tab has no site.
    if (!origin) closeAtOnce();
  }, [origin]);
  return origin ? <PermissionsSheet origin={origin} /> : null;
}

/** A site's accounts and networks, which the user can change or revoke. Nothing changes before "Update" is pressed. */
function PermissionsSheet({ origin }: { origin: string }) {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const closeScreen = useCloseScreen();
  const sheet = useRef<BottomSheetRef>(null);
  const site = useSite(origin);
  const avatarVariant = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  // The network sheet is given this same object instead of calling the hook again, so both work on
  // one connection state and one draft.
  const connection = useConnection(origin);
  // These flags choose the bottom button. If the site holds nothing, it only closes the sheet;
  // with a changed, non-empty selection it updates; otherwise it disconnects. The editors have
  // `allowsNone`, so a selection can be emptied, and the user is then offered to disconnect
  // instead of saving an empty one.
  const { isConnected, isChanged, isEmpty, accounts, networks, selection, setDraft, siteNetwork } = connection;
  const moxels = useCallableMoxels(origin);
  // Either kind of grant is enough. With no connection and one moxel this is true, so the heading
  // says connected and the button offers to disconnect, while the summary of accounts and networks
  // stays hidden.
  const holdsAnything = isConnected || moxels.length > 0;
  // The network sheet's `onClose` uses an updater that returns to `Connected` only if that sheet
  // is still the one shown. Its `onEditPermissions` may have switched to `ConnectMoreNetworks`
  // just before, and a plain reset would close the editor that was just opened.
  const [screen, setScreen] = useState<AccountPermissionsScreens>(AccountPermissionsScreens.Connected);
  const showConnected = () => setScreen(AccountPermissionsScreens.Connected);
  // Closes the sheet first; its `onClose` then closes the screen.
  const close = () => sheet.current?.onCloseBottomSheet();

  // Remembers the value from the previous run of the effect. Starting with the current one keeps
  // the sheet open for a site that held nothing from the beginning: false to false does nothing,
  // while true to false closes it.
  const heldAnything = useRef(holdsAnything);
  useEffect(() => {
    // The connection was ended in a sheet above this one, or by the site itself.
    if (heldAnything.current && !holdsAnything) sheet.current?.onCloseBottomSheet();
    // Has to follow the comparison, which needs the old value.
    heldAnything.current = holdsAnything;
  }, [holdsAnything]);

  // Only opens the sheet for revoking, so the trace covers the navigation call and not the
  // revoking itself. This sheet stays open below until the effect above sees that nothing is held
  // any more.
  function revokeAll(): void {
    trace({ name: TraceName.DisconnectAllAccountPermissions });
    navigation.navigate(...createRevokeNavDetails({ hostInfo: { metadata: { origin } } }));
    endTrace({ name: TraceName.DisconnectAllAccountPermissions });
  }

  function update(): void {
    try {
      // A throw skips the success toast and the closing, so the sheet stays open and the user can
      // try again or edit further.
      connection.update();
    } catch (error) {
      AppLogger.error(error, 'The permissions of a site could not be updated');
      toast({ title: strings('permissions.update_failed'), severity: 'danger' });
      return;
    }
    // Pictures the first account only; the optional access keeps an empty list from throwing here.
    toast({
      title: strings('toast.accounts_permissions_updated'),
      startAccessory: <AvatarAccount address={accounts[0]?.address ?? ''} variant={avatarVariant} size="sm" />,
    });
    // Reached only after a successful update, because the failure branch returns early.
    close();
  }

  return (
    <View style={tw('flex-1')}>
      <BottomSheet
        ref={sheet}
        onClose={closeScreen}
        accessibilityLabel={strings('accounts.permissions')}
        testID={ids.CONTAINER}
      >
        <ScrollView contentContainerStyle={tw('gap-2 px-6 pt-4')}>
          {isConnected ? (
            <ButtonIcon
              iconName="Info"
              accessibilityLabel={strings('sdk.details.title')}
              onPress={() => navigation.navigate(...createDetailsNavDetails(getDetails(origin)))}
              testID={SDKSelectorsIDs.CONNECTION_DETAILS_BUTTON}
              style={tw('absolute right-4 top-4 z-10')}
            />
          ) : null}
          <SiteHeading
            {...site}
            sentence={strings(holdsAnything ? 'permissions.is_connected' : 'permissions.is_not_connected')}
            tag={<OriginTag origin={origin} />}
            network={isConnected ? siteNetwork : undefined}
            onPickNetwork={() => setScreen(AccountPermissionsScreens.ChooseFromPermittedNetworks)}
          />
          {isConnected ? (
            <PermissionsSummary
              isConnected
              accounts={accounts}
              networkAvatars={networks}
              onEditAccounts={() => setScreen(AccountPermissionsScreens.EditAccountsPermissions)}
              onEditNetworks={() => setScreen(AccountPermissionsScreens.ConnectMoreNetworks)}
            />
          ) : null}
          {moxels.length > 0 ? <CallableMoxels origin={origin} moxels={moxels} /> : null}
        </ScrollView>
        <View style={tw('px-6 pt-4')}>
          {!holdsAnything ? (
            <Button isFullWidth onPress={close}>
              {strings('permissions.got_it')}
            </Button>
          ) : isChanged && !isEmpty ? (
            <Button isFullWidth onPress={update} testID={ids.CONNECT_ACCOUNTS_BUTTON}>
              {strings('permissions.update')}
            </Button>
          ) : (
            <Button variant="secondary" isDanger isFullWidth onPress={revokeAll} testID={ids.DISCONNECT_ALL_BUTTON}>
              {strings('permissions.disconnect')}
            </Button>
          )}
        </View>
      </BottomSheet>
      {screen === AccountPermissionsScreens.EditAccountsPermissions ? (
        <AccountsSelector
          selectedIds={selection.groupIds}
          onConfirm={(groupIds) => setDraft({ ...selection, groupIds })}
          onClose={showConnected}
          allowsNone
        />
      ) : null}
      {screen === AccountPermissionsScreens.ConnectMoreNetworks ? (
        <NetworkConnectMultiSelector
          selectedIds={selection.chainIds}
          onConfirm={(chainIds) => setDraft({ ...selection, chainIds })}
          onClose={showConnected}
          allowsNone
        />
      ) : null}
      {screen === AccountPermissionsScreens.ChooseFromPermittedNetworks ? (
        <SiteNetworkSheet
          origin={origin}
          site={site.name}
          connection={connection}
          onEditPermissions={() => setScreen(AccountPermissionsScreens.ConnectMoreNetworks)}
          onClose={() => setScreen((shown) => (shown === 'ChooseFromPermittedNetworks' ? 'Connected' : shown))}
        />
      ) : null}
    </View>
  );
}
