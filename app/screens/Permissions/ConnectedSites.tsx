import { AvatarFavicon, ListItem, Screen, TabEmptyState, useTailwind } from '@nembra/design-system';
import { isMoxelId } from '@nembra/moxel-utils';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RootState } from '~/store/types';
import { createAccountPermissionsNavDetails } from './AccountPermissions';
import { ConnectedSitesSelectorsIDs as ids } from './testIds';
import { useCallableMoxels } from './useCallableMoxels';
import { useConnection } from './useConnection';
import { useSite } from './useSite';

const selectConnectedOrigins = createSelector(
  [(state: RootState) => state.engine.backgroundState.PermissionController?.subjects],
  (subjects = {}) => Object.keys(subjects).filter((origin) => !isMoxelId(origin)),
);

/** Every site and app that is connected to the wallet; a press shows its permissions, which can be revoked. */
export function ConnectedSites() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const origins = useSelector(selectConnectedOrigins);
  return (
    <Screen testID={ids.CONTAINER} onBack={goBack} backButtonProps={{ testID: ids.BACK_BUTTON }}>
      <PageTitle title={strings('permissions.sites_title')} />
      {origins.length > 0 ? (
        origins.map((origin) => <ConnectedSite key={origin} origin={origin} />)
      ) : (
        <View style={tw('items-center pt-10')}>
          <TabEmptyState description={strings('permissions.sites_none')} />
        </View>
      )}
    </Screen>
  );
}

function ConnectedSite({ origin }: { origin: string }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { name, icon } = useSite(origin);
  const { accounts } = useConnection(origin);
  const moxels = useCallableMoxels(origin);
  return (
    <ListItem
      testID={ids.SITE}
      avatar={<AvatarFavicon name={name} src={icon} size="lg" />}
      title={name}
      description={[...accounts, ...moxels].map((held) => held.name).join(', ')}
      onPress={() => navigate(...createAccountPermissionsNavDetails({ hostInfo: { metadata: { origin } } }))}
    />
  );
}
