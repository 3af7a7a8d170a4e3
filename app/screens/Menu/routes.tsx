/*
 * Registers the accounts menu under its route name, with a getter for the component.
 */
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { AccountsMenu } from './AccountsMenu';

export const MENU_SCREENS: ScreenTable = { [RouteNames.ACCOUNTS_MENU]: { getComponent: () => AccountsMenu } };
