import { encodeUsdcTransfer } from '@nembra/perps-controller';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { createMobileClientConfig } from '~/core/Perps';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { CONFIRM_TABLES } from '~/tables/confirm';
import { openPayingWallet } from '~/test/openPayingWallet';

it("blocks a deposit below the exchange's minimum, which would be lost", async () => {
  const { ask } = await openPayingWallet({ tables: { confirm: () => CONFIRM_TABLES } });
  const { contractAddress, tokenAddress } = createMobileClientConfig().hyperliquid.bridges.mainnet;
  const networkClientId = Engine.context.NetworkController.findNetworkClientIdByChainId('0xa4b1');
  const data = encodeUsdcTransfer({ recipient: contractAddress, amount: '4.5' });
  await ask({ to: tokenAddress, data }, { networkClientId });
  await page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON).click();
  await expect
    .element(page.getByText('Deposits to perps start at 5 USDC. Anything less would be lost.').first())
    .toBeVisible();
  expect(Engine.context.TransactionController.state.transactions.at(-1)?.status).toBe('unapproved');
});
