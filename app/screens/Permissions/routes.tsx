import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { AccountConnect } from './AccountConnect';

/** What any screen may have over it. */
export const PERMISSION_SHEETS: ScreenTable = {
  [RouteNames.SHEET.ACCOUNT_CONNECT]: { getComponent: () => AccountConnect },
};
