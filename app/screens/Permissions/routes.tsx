import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { AccountConnect } from './AccountConnect';
import { AccountPermissions } from './AccountPermissions';
import { AccountPermissionsConfirmRevokeAll } from './AccountPermissionsConfirmRevokeAll';
import { OriginSpamModal } from './OriginSpamModal';

/** Sheets that can open over any screen. */
export const PERMISSION_SHEETS: ScreenTable = {
  [RouteNames.SHEET.ACCOUNT_CONNECT]: { getComponent: () => AccountConnect },
  [RouteNames.MODAL.ORIGIN_SPAM_MODAL]: { getComponent: () => OriginSpamModal },
  [RouteNames.SHEET.ACCOUNT_PERMISSIONS]: { getComponent: () => AccountPermissions },
  [RouteNames.SHEET.REVOKE_ALL_ACCOUNT_PERMISSIONS]: { getComponent: () => AccountPermissionsConfirmRevokeAll },
};
