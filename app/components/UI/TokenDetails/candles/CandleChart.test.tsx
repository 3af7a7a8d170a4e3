import { judgedTokens, tokens } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { afterEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { TOKEN_DETAILS_SCREENS, TOKEN_DETAILS_SHEETS } from '../routes';
import { TokenOverviewSelectorsIDs as ids } from '../testIds';

const SOON = { timeout: 40_000 };
const control = controlWorld(worldUrl);
const bar = page.getByTestId(ids.CANDLE_BAR);

afterEach(() => control.run('prices', 'setPrice', { symbol: 'LCOIN', dollars: 1.84 }));

it("updates the last candle live, in the user's currency and for this token only", async () => {
  await renderFeature({ screens: TOKEN_DETAILS_SCREENS, sheets: TOKEN_DETAILS_SHEETS });
  const { AuthenticationController } = Engine.context;
  const signIn = () => AuthenticationController.performSignIn().catch(() => undefined);
  await expect.poll(() => signIn().then(() => AuthenticationController.isSignedIn()), SOON).toBe(true);
  NavigationHolder.navigation?.navigate('AssetStackFlow', { chainId: '0x1', address: tokens.coin.address });
  await page.getByTestId(ids.CHART_MODE).click(SOON);
  await expect.element(bar, SOON).toHaveTextContent('Close$1.84');
  await expect.poll(() => Engine.context.BackendWebSocketService.getConnectionInfo().state, SOON).toBe('connected');
  await control.run('prices', 'setPrice', { symbol: 'LCOIN', dollars: 3 });
  // Candles are fetched once a minute.
  await expect.element(bar).toHaveTextContent('Close$3.00');

  Engine.context.CurrencyRateController.setCurrentCurrency('eur');
  await expect.element(bar, SOON).toHaveTextContent('Close€2.70');
  await page.getByTestId(`${ids.INTERVAL_BUTTON}1h`).click();
  await expect.element(bar, SOON).toHaveTextContent('Close€2.70');

  NavigationHolder.navigation?.setParams({ chainId: '0x1', address: judgedTokens.spam.address });
  await expect.element(bar).not.toBeInTheDocument();
  await page.getByTestId(ids.CHART_MODE).click(SOON);
  await expect.element(bar, SOON).toHaveTextContent('€0.0₈108');
  await expect.element(page.getByTestId(ids.CONTAINER)).not.toHaveTextContent('NaN');
});
