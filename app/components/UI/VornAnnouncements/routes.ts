/*
 * Registers the announcement page and sheet under their route names; the sheet's key is the one
 * `VornAnnouncementWatch` navigates to, so both must keep using it.
 */
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { VornAnnouncements } from './VornAnnouncements';
import { VornAnnouncementsView } from './VornAnnouncementsView';

export const VORN_ANNOUNCEMENT_SCREENS: ScreenTable = {
  [RouteNames.VORN_ANNOUNCEMENTS]: { getComponent: () => VornAnnouncementsView },
};

export const VORN_ANNOUNCEMENT_SHEETS: ScreenTable = {
  [RouteNames.SHEET.VORN_ANNOUNCEMENTS]: { getComponent: () => VornAnnouncements },
};
