/*
 * Registers the offline screen in its own stack; auto-dismiss needs a literal `true`, so `'true'`
 * gives `false`.
 */
import { createStack } from '~/util/navigation/createStack';
import { OfflineMode } from './OfflineMode';

export const OfflineModeView = createStack({
  OfflineMode: {
    getComponent: () => OfflineMode,
    initialParams: (params) => ({
      autoDismissOnReconnect: 'autoDismissOnReconnect' in params && params.autoDismissOnReconnect === true,
    }),
  },
});
