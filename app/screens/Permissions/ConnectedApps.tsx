import {
  AvatarFavicon,
  ListItem,
  Screen,
  TabEmptyState,
  Text,
  TextButton,
  TextColor,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { describeClaim, type ListedConnection, RemoteConnections } from '~/core/RemoteConnections';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { DevLogger } from '~/util/logger';
import { createNavigationDetails } from '~/util/navigation/navUtils';
import { createAccountPermissionsNavDetails } from './AccountPermissions';
import { ConnectedAppsSelectorsIDs as ids } from './testIds';
import { useConnection } from './useConnection';

const createDisconnectNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.SDK_DISCONNECT,
);

const useRemoteConnections = (): readonly ListedConnection[] =>
  useSyncExternalStore(RemoteConnections.subscribe, RemoteConnections.list);

/** All connected apps and pages on other devices or in other apps; each can be disconnected here. */
export function ConnectedApps() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const connections = useRemoteConnections();
  return (
    <View style={tw('flex-1')}>
      <Screen testID={ids.CONTAINER} onBack={goBack} backButtonProps={{ testID: ids.BACK_BUTTON }}>
        <PageTitle title={strings('remote_apps.title')} />
        {connections.length > 0 ? (
          <View style={tw('gap-2')}>
            <Text color={TextColor.TextAlternative}>{strings('remote_apps.unverified_names')}</Text>
            {connections.map((connection) => (
              <ConnectedApp key={`${connection.channel}:${connection.id}`} connection={connection} />
            ))}
          </View>
        ) : (
          <View style={tw('items-center pt-10')}>
            <TabEmptyState description={strings('remote_apps.none')} />
          </View>
        )}
      </Screen>
    </View>
  );
}

function ConnectedApp({ connection }: { connection: ListedConnection }) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const { navigate } = useNavigation<NavigationReference>();
  const { id, channel, subject, claim } = connection;
  const { accounts } = useConnection(subject);
  const name = nameOf(connection);
  function disconnect(): void {
    DevLogger.log(`Disconnect all accounts channelId=${id}`);
    const isV2 = channel === 'sdkConnectV2';
    navigate(...createDisconnectNavDetails({ channelId: id, accountsLength: accounts.length, dapp: name, isV2 }));
  }
  const icon = claim.icon?.startsWith('https://') ? { uri: claim.icon } : undefined;
  // The button stands beside the row, because a screen reader cannot reach a button within a button.
  return (
    <View style={tw(isEnlarged ? 'items-start' : 'flex-row items-center gap-4')}>
      <View style={tw(isEnlarged ? 'self-stretch' : 'flex-1')}>
        <ListItem
          testID={ids.APP}
          avatar={<AvatarFavicon name={name} src={icon} size="lg" />}
          title={name}
          description={accounts.map((account) => account.name).join(', ')}
          onPress={() =>
            navigate(...createAccountPermissionsNavDetails({ hostInfo: { metadata: { origin: subject } } }))
          }
        />
      </View>
      <TextButton
        textProps={{ color: TextColor.ErrorDefault }}
        onPress={disconnect}
        accessibilityLabel={strings('remote_apps.disconnect_app', { app: name })}
        testID={ids.DISCONNECT_BUTTON}
      >
        {strings('permissions.disconnect')}
      </TextButton>
    </View>
  );
}

const nameOf = ({ claim }: ListedConnection) => describeClaim(claim) || strings('confirm.origin.external_app');
