import { tokens } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { RAMP_ORDER_SCREENS, RAMP_ORDER_SHEETS } from '~/components/UI/RampOrders/routes';
import { RampSendSelectorsIDs, RampsOrderDetailsSelectorsIDs } from '~/components/UI/RampOrders';
import { goToSell } from '~/components/UI/Ramp';
import { refreshFiatOrders } from '~/core/Ramps';
import { EngineHolder } from '~/core/Engine/holder';
import { RouteNames } from '~/navigation/routes';
import { expectRoute } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { openPayingWallet } from '~/test/openPayingWallet';
import { worldUrl } from '~/test/worldUrl';
import { RAMP_AGGREGATOR_SCREENS, RAMP_AGGREGATOR_SHEETS } from './routes';

const control = controlWorld(worldUrl);
const PATIENT = { timeout: 30_000 };
const FEATURE = {
  screens: { ...RAMP_AGGREGATOR_SCREENS, ...RAMP_ORDER_SCREENS },
  sheets: { ...RAMP_AGGREGATOR_SHEETS, ...RAMP_ORDER_SHEETS },
};

async function shoot(name: string) {
  await new Promise((r) => setTimeout(r, 600));
  await page.screenshot({ path: `/work/buymore/.cache/${name}.png` });
}

it('sells a token from the amount to the money', async () => {
  await page.viewport(412, 915);
  const { from, readTokenBalance } = await openPayingWallet(FEATURE);
  const { AccountsController, RampsController } = EngineHolder.context;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(from)!.id);
  await RampsController.init();
  await goToSell({ assetId: `eip155:1/erc20:${tokens.dollar.address}`, amount: '12.345678' });
  await expect.element(page.getByText('Get quotes'), PATIENT).toBeVisible();
  await shoot('sell-amount');
  await page.getByText('Get quotes').click();
  await expect.element(page.getByRole('button', { name: 'Continue with Cashout' }), PATIENT).toBeEnabled();
  await shoot('sell-quotes');
  await page.getByRole('button', { name: 'Continue with Cashout' }).click();
  await expectRoute(RouteNames.RAMP.PROVIDER_CHECKOUT);
  await shoot('sell-checkout');
  await page.frameLocator(page.elementLocator(document.querySelector('iframe')!)).getByRole('button', { name: 'Sell' }).click();
  await expectRoute(RouteNames.RAMP.ORDER_DETAILS);
  await shoot('sell-order');
  await page.getByText('Send LUSD').click();
  await shoot('sell-send');
  await page.getByTestId(RampSendSelectorsIDs.CONFIRM).click();
  await shoot('sell-confirm');
  void [from, readTokenBalance, control, vi, userEvent, press, refreshFiatOrders, RampSendSelectorsIDs, RampsOrderDetailsSelectorsIDs];
}, 90_000);
