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
 * Runs before every screen test. The files of a page share their modules, so what a module keeps outside of the Engine
 * and the store, and a later test could see, is forgotten here.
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
