import { tokens } from 'local-world/addresses';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { goToSell } from '~/components/UI/Ramp';
import { RampSendSelectorsIDs } from '~/components/UI/RampOrders';
import { RAMP_ORDER_SCREENS, RAMP_ORDER_SHEETS } from '~/components/UI/RampOrders/routes';
import { EngineHolder } from '~/core/Engine/holder';
import { refreshFiatOrders } from '~/core/Ramps';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { expectRoute } from '~/test/currentRoute';
import { openPayingWallet } from '~/test/openPayingWallet';
import { RAMP_AGGREGATOR_SCREENS, RAMP_AGGREGATOR_SHEETS } from './routes';

const PATIENT = { timeout: 30_000 };
const FEATURE = {
  screens: { ...RAMP_AGGREGATOR_SCREENS, ...RAMP_ORDER_SCREENS },
  sheets: { ...RAMP_AGGREGATOR_SHEETS, ...RAMP_ORDER_SHEETS },
};

it('sells a token from the amount to the money', async () => {
  const { from, readTokenBalance } = await openPayingWallet(FEATURE);
  const { AccountsController, RampsController } = EngineHolder.context;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(from)!.id);
  await RampsController.init();
  await goToSell({ assetId: `eip155:1/erc20:${tokens.dollar.address}`, amount: '12.345678' });
  await expect.element(page.getByText('Get quotes'), PATIENT).toBeVisible();
  await page.getByText('Get quotes').click();
  await expect.element(page.getByRole('button', { name: 'Continue with Cashout' }), PATIENT).toBeEnabled();
  await page.getByRole('button', { name: 'Continue with Cashout' }).click();
  await expectRoute(RouteNames.RAMP.PROVIDER_CHECKOUT);
  // The page is a stranger's frame, which only the keyboard reaches here, and only once it is there.
  const frame = document.querySelector('iframe')!;
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }));
  await Promise.race([loaded, new Promise((resolve) => setTimeout(resolve, 10_000))]);
  frame.focus();
  await userEvent.keyboard('{Tab}{Enter}');
  await expectRoute(RouteNames.RAMP.ORDER_DETAILS);
  await page.getByText('Send LUSD').click();
  await page.getByTestId(RampSendSelectorsIDs.CONFIRM).click();
  await expect.element(page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON), PATIENT).toBeEnabled();
  await page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON).click();
  await expectRoute(RouteNames.RAMP.ORDER_DETAILS);
  await expect.poll(() => readTokenBalance(tokens.dollar.address, from), PATIENT).toBe(87_654_322n);
  await vi.waitFor(async () => {
    await refreshFiatOrders();
    await expect.element(page.getByText('Sold')).toBeVisible();
  }, 30_000);
}, 90_000);
