import { useSelector } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPerpsEnabledFlag, selectPerpsGtmModalEnabledFlag } from '~/selectors/featureFlagController/perps';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

const { MODALS } = RouteNames.PERPS;
const { PERPS_GTM_MODAL_SHOWN, TRUE } = StorageKeyNames;

/** Announces perps once, above the wallet's home. */
export const perpsAnnouncementSheet = {
  useIsDue(): boolean {
    const isEnabled = useSelector(selectPerpsGtmModalEnabledFlag);
    const hasPerps = useSelector(selectPerpsEnabledFlag);
    return isEnabled && hasPerps && KeyValueStorage.getItemSync(PERPS_GTM_MODAL_SHOWN) !== TRUE;
  },
  open: (navigate: NavigationReference['navigate']) => navigate(MODALS.ROOT, { screen: MODALS.ANNOUNCEMENT }),
};
