export { useVornAnnouncementAction } from './useVornAnnouncementAction';
export { useVornAnnouncements } from './useVornAnnouncements';
export { VornAnnouncementWatch } from './VornAnnouncementWatch';
