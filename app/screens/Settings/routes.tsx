import { RouteNames } from '~/navigation/routes';
import { DEVELOPER_SCREENS } from '~/screens/developer/routes';
import { createStack } from '~/util/navigation/createStack';
import { SettingsIndex } from './SettingsIndex';

/** The index and, a line for each, the pages. From outside a page opens as `navigate(SETTINGS_VIEW, { screen })`. */
export const SettingsFlow = createStack({
  [RouteNames.SETTINGS.ROOT]: SettingsIndex,
  ...DEVELOPER_SCREENS,
});
