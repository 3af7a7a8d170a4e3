import { RouteNames } from '~/navigation/routes';
import { executeDeeplinkIntent } from '../executeDeeplinkIntent';
import { readQuery } from './readQuery';

const DATA_COLLECTION = 'data-collection';

export function handlePrivacyUrl({ privacyPath }: { privacyPath?: string }): Promise<void> {
  const isDataCollection = readQuery(privacyPath).get('setting') === DATA_COLLECTION;
  const params = { scrollToSection: isDataCollection ? DATA_COLLECTION : 'kestlytics' };
  return executeDeeplinkIntent({
    target: {
      type: 'main-stack',
      routeName: RouteNames.SETTINGS_VIEW,
      params: { screen: RouteNames.SETTINGS.SECURITY_SETTINGS, params },
    },
  });
}
