/*
 * Maps the quick buy sheet route to its component, which is handed over through getComponent.
 */
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { QuickBuySheet } from './QuickBuySheet';

export const QUICK_BUY_SHEETS: ScreenTable = {
  [RouteNames.SHEET.QUICK_BUY]: { getComponent: () => QuickBuySheet },
};
