import {
  AvatarFavicon,
  type BottomSheetRef,
  Button,
  ButtonRow,
  ListItem,
  Screen,
  TabEmptyState,
  Text,
  TextButton,
  TextColor,
  toast,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { describeClaim, type ListedConnection, RemoteConnections } from '~/core/RemoteConnections';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { AppLogger } from '~/util/logger';
import { createAccountPermissionsNavDetails } from './AccountPermissions';
import { ConnectedAppsSelectorsIDs as ids } from './testIds';
import { useConnection } from './useConnection';

export const useRemoteConnections = (): readonly ListedConnection[] =>
  useSyncExternalStore(RemoteConnections.subscribe, RemoteConnections.list);

/** All apps and pages on other devices, or in other apps, that are connected; each can be ended here. */
export function ConnectedApps() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const connections = useRemoteConnections();
  const [leaving, setLeaving] = useState<ListedConnection>();
  return (
    <View style={tw('flex-1')}>
      <Screen testID={ids.CONTAINER} onBack={goBack} backButtonProps={{ testID: ids.BACK_BUTTON }}>
        <PageTitle title={strings('remote_apps.title')} />
        {connections.length > 0 ? (
          <View style={tw('gap-2')}>
            <Text color={TextColor.TextAlternative}>{strings('remote_apps.unverified_names')}</Text>
            {connections.map((connection) => (
              <ConnectedApp
                key={`${connection.channel}:${connection.id}`}
                connection={connection}
                onDisconnect={() => setLeaving(connection)}
              />
            ))}
          </View>
        ) : (
          <View style={tw('items-center pt-10')}>
            <TabEmptyState description={strings('remote_apps.none')} />
          </View>
        )}
      </Screen>
      {leaving ? <DisconnectSheet connection={leaving} onClose={() => setLeaving(undefined)} /> : null}
    </View>
  );
}

function ConnectedApp({ connection, onDisconnect }: { connection: ListedConnection; onDisconnect: () => void }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { subject, claim } = connection;
  const { accounts } = useConnection(subject);
  const name = nameOf(connection);
  const icon = claim.icon?.startsWith('https://') ? { uri: claim.icon } : undefined;
  return (
    <ListItem
      testID={ids.APP}
      avatar={<AvatarFavicon name={name} src={icon} size="lg" />}
      title={name}
      description={accounts.map((account) => account.name).join(', ')}
      onPress={() => navigate(...createAccountPermissionsNavDetails({ hostInfo: { metadata: { origin: subject } } }))}
      endAccessory={
        <TextButton
          textProps={{ color: TextColor.ErrorDefault }}
          onPress={onDisconnect}
          accessibilityLabel={strings('remote_apps.disconnect_app', { app: name })}
          testID={ids.DISCONNECT_BUTTON}
        >
          {strings('permissions.disconnect')}
        </TextButton>
      }
    />
  );
}

function DisconnectSheet({ connection, onClose }: { connection: ListedConnection; onClose: () => void }) {
  const sheet = useRef<BottomSheetRef>(null);
  const close = () => sheet.current?.onCloseBottomSheet();
  const name = nameOf(connection);

  async function disconnect(): Promise<void> {
    close();
    try {
      await RemoteConnections.disconnect(connection);
      toast({ title: strings('toast.disconnected', { site: name }) });
    } catch (error) {
      AppLogger.error(error, 'A remote app could not be disconnected');
      toast({ title: strings('permissions.update_failed'), severity: 'danger' });
    }
  }

  return (
    <TitledSheet
      ref={sheet}
      title={strings('remote_apps.disconnect_title')}
      onClose={onClose}
      footer={
        <ButtonRow>
          <Button variant="secondary" isFullWidth onPress={close}>
            {strings('permissions.cancel')}
          </Button>
          <Button isDanger isFullWidth onPress={disconnect} testID={ids.CONFIRM_BUTTON}>
            {strings('permissions.disconnect')}
          </Button>
        </ButtonRow>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('permissions.disconnect_description', { site: name })}</Text>
    </TitledSheet>
  );
}

const nameOf = ({ claim }: ListedConnection) => describeClaim(claim) || strings('confirm.origin.external_app');
