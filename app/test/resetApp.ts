import { focusManager } from '@tanstack/query-core';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { setLocale } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { alerts } from '~/util/alert';
import { releaseTradeGuard } from '~/util/swaps';
import { gatherTables } from '~/util/tables';
import { getVigiloClient } from '~/util/transactions';
import { clearPhone } from './clearPhone';

/**
 * Runs before every screen test. Test files on the same page share their modules, so this resets module state outside
 * of the Engine and the store that could affect a later test.
 */
export async function resetApp(): Promise<void> {
  if (EngineHolder.isRunning) await (await import('./endEngine')).endEngine();
  NavigationHolder.navigation = undefined;
  reactQueryService.queryClient.clear();
  focusManager.setFocused(undefined);
  getVigiloClient().refresh();
  alerts.clear();
  releaseTradeGuard();
  gatherTables({});
  await setLocale('en');
  await clearPhone();
}
