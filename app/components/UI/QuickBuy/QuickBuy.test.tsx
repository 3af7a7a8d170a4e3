import { type CaipChainId, SolScope, ZERO_ADDRESS } from '@nembra/primitives';
import { puddle, stablecoins, swapContracts, tokens } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { createPublicClient, createTestClient, erc20Abi, http, parseEther } from 'viem';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { bringMoxelAccountsUpToDate } from '~/core/MoxelAccounts';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { addPayingAccount } from '~/test/addPayingAccount';
import { connect } from '~/test/connect';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { createQuickBuyNavDetails, QuickBuyToasts } from './index';
import { QUICK_BUY_SHEETS } from './routes';
import { QuickBuySelectorsIDs as IDs } from './testIds';

const [wallet] = testWallets.funded.addresses;
const transport = http(`${worldUrl}/chains/1`);
const chain = createPublicClient({ transport });
const control = controlWorld(worldUrl);
const balanceOf = (address: `0x${string}`) =>
  chain.readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [wallet] });

/** Another file's test may have left an allowance, and the next sale would then need no approval. */
async function revokeAllowance(address: `0x${string}`): Promise<void> {
  const node = connect(1);
  await node.impersonateAccount({ address: wallet });
  const args = [swapContracts.router, 0n] as const;
  await node.writeContract({ account: wallet, chain: null, address, abi: erc20Abi, functionName: 'approve', args });
  await node.mine({ blocks: 1 });
  await node.stopImpersonatingAccount({ address: wallet });
}

it('reports a sale that was stopped because the price fell, even after the sheet has closed', async () => {
  onTestFinished(async () => {
    await control.setScenario('vigilo', 'normal');
    await control.setBlocks({ chainId: 1, blocks: 'paced' });
  });
  // Without a relay, the sale of an account that is not upgraded is a separate transaction after its approval.
  await createTestClient({ mode: 'anvil', transport }).setCode({ address: wallet, bytecode: '0x' });
  await control.setScenario('vigilo', 'down');
  await chain.getBlockNumber();
  await renderFeature({ sheets: QUICK_BUY_SHEETS, hosts: <QuickBuyToasts /> }, testWallets.funded);
  const { address, symbol } = tokens.dollar;
  await revokeAllowance(address);
  const before = await balanceOf(address);
  open(tokens.dollar);
  await page.getByTestId(`${IDs.MODE}-sell`).click();
  await expect.element(page.getByTestId(IDs.quickAmount(3))).toBeEnabled();
  await page.getByTestId(IDs.quickAmount(3)).click();
  await expect.element(page.getByTestId(IDs.CONFIRM)).toBeEnabled();
  // The approval waits for the block in which the price falls. Otherwise a busy machine could sell before that.
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  await page.getByTestId(IDs.CONFIRM).click();
  await page.getByTestId(IDs.CLOSE).click();
  const listTrades = () => Object.values(Engine.context.BridgeStatusController.state.txHistory);
  await expect.poll(() => listTrades()[0]?.approvalTxId).toBeDefined();
  await control.run('bridge', 'movePrice', { chainId: 1, token: address, percent: -20 });
  await control.setBlocks({ chainId: 1, blocks: 'paced' });
  await expect.element(page.getByText(`${symbol} wasn't sold`)).toBeVisible();
  await expect.element(page.getByText('Nothing has left your account')).toBeVisible();
  expect(listTrades().map(({ status }) => status.status)).toEqual(['FAILED']);
  expect(await balanceOf(address)).toBe(before);
});

it('buys with a coin, and reports the result once, even after the sheet has closed', async () => {
  await chain.getBlockNumber();
  await renderFeature({ sheets: QUICK_BUY_SHEETS, hosts: <QuickBuyToasts /> }, testWallets.funded);
  const before = await balanceOf(stablecoins.usdc.address);
  open(stablecoins.usdc);
  await expect.element(page.getByTestId(IDs.quickAmount(2))).toBeEnabled();
  await page.getByTestId(IDs.quickAmount(2)).click();
  const confirm = page.getByTestId(IDs.CONFIRM);
  await expect.element(confirm).toHaveTextContent('Buy USDC for 0.04 ETH');
  await expect.element(confirm).toBeEnabled();
  // A double press must buy only once.
  await confirm.dblClick();
  (page.getByTestId(IDs.CLOSE).query() as HTMLElement | null)?.click();
  await expect.element(page.getByText('USDC bought')).toBeVisible();
  expect((await balanceOf(stablecoins.usdc.address)) - before).toBeGreaterThan(95_000_000n);
  expect(Object.values(Engine.context.BridgeStatusController.state.txHistory)).toHaveLength(1);
});

it('never sends a quote for another amount', async () => {
  onTestFinished(async () => {
    await control.setScenario('bridge', 'normal');
  });
  await renderFeature({ sheets: QUICK_BUY_SHEETS, hosts: <QuickBuyToasts /> }, testWallets.funded);
  const before = await balanceOf(stablecoins.usdc.address);
  open(stablecoins.usdc);
  const confirm = page.getByTestId(IDs.CONFIRM);
  await expect.element(page.getByTestId(IDs.quickAmount(3))).toBeEnabled();
  await page.getByTestId(IDs.quickAmount(3)).click();
  await expect.element(confirm).toBeEnabled();
  await control.setScenario('bridge', 'slow');
  await page.getByTestId(IDs.quickAmount(1)).click();
  (confirm.element() as HTMLElement).click();
  await new Promise((resolve) => setTimeout(resolve, 600));
  (confirm.element() as HTMLElement).click();
  expect(Engine.context.BridgeStatusController.state.txHistory).toEqual({});
  await expect.element(confirm).toBeEnabled();
  await confirm.click();
  await expect.element(page.getByText('USDC bought')).toBeVisible();
  expect((await balanceOf(stablecoins.usdc.address)) - before).toBeLessThan(100_000_000n);
});

it('does not keep a typed amount when the paying token changes', async () => {
  await renderFeature({ sheets: QUICK_BUY_SHEETS }, testWallets.funded);
  open(stablecoins.usdc);
  await expect.element(page.getByTestId(IDs.quickAmount(0))).toBeEnabled();
  await page.getByTestId(IDs.TOGGLE).click();
  await page.getByTestId(IDs.AMOUNT).click();
  await page.getByRole('button', { name: '5', exact: true }).click();
  await expect.element(page.getByTestId(IDs.CONFIRM)).toHaveTextContent('for 5 ETH');
  await page.getByTestId(IDs.PAY_WITH).click();
  await page.getByTestId(IDs.token(tokens.dollar.symbol)).click();
  await expect.element(page.getByTestId(IDs.CONFIRM)).toHaveTextContent('Enter an amount');
});

it('does not keep an amount that was entered for another account', async () => {
  await renderFeature({ sheets: QUICK_BUY_SHEETS }, testWallets.manyAccounts);
  open(stablecoins.usdc);
  const confirm = page.getByTestId(IDs.CONFIRM);
  await expect.element(page.getByTestId(IDs.quickAmount(2))).toBeEnabled();
  await page.getByTestId(IDs.quickAmount(2)).click();
  await expect.element(confirm).toBeEnabled();
  const { AccountsController } = Engine.context;
  const [, other] = testWallets.manyAccounts.addresses;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(other)!.id);
  await expect.element(confirm).toHaveTextContent('Enter an amount');
});

it('warns of a high price impact, and sends nothing without a confirmation', async () => {
  await renderFeature({ sheets: QUICK_BUY_SHEETS }, testWallets.funded);
  open(puddle);
  await expect.element(page.getByTestId(IDs.quickAmount(3))).toBeEnabled();
  await page.getByTestId(IDs.AMOUNT).click();
  for (const key of ['3', '0', '0', '0']) await page.getByRole('button', { name: key, exact: true }).click();
  await expect.element(page.getByTestId(IDs.CONFIRM)).toBeEnabled();
  // The fee must be visible even with the keypad open.
  await expect.element(page.getByText(/Vornel fee/)).toBeInViewport();
  await page.getByTestId(IDs.CONFIRM).click();
  // The exact percentage depends on other tests, which have moved the price on this chain.
  await expect.element(page.getByText(/You would lose \d\d/)).toBeVisible();
  await page.getByRole('button', { name: 'Not now' }).click();
  await expect.element(page.getByTestId(IDs.CONFIRM)).toBeVisible();
  expect(Engine.context.BridgeStatusController.state.txHistory).toEqual({});
});

it('sells all of a coin except its fee, if no relay deducts that from the trade', async () => {
  onTestFinished(async () => {
    await control.setScenario('vigilo', 'normal');
    // Other tests on this page pay from the same account.
    await createTestClient({ mode: 'anvil', transport }).setBalance({ address: wallet, value: parseEther('100') });
  });
  await control.setScenario('vigilo', 'down');
  await renderFeature({ sheets: QUICK_BUY_SHEETS, hosts: <QuickBuyToasts /> }, testWallets.funded);
  open({ address: ZERO_ADDRESS, symbol: 'ETH', name: 'Ethereum' });
  await page.getByTestId(`${IDs.MODE}-sell`).click();
  await expect.element(page.getByTestId(IDs.quickAmount(3))).toBeEnabled();
  await page.getByTestId(IDs.quickAmount(3)).click();
  await expect.element(page.getByTestId(IDs.CONFIRM)).toHaveTextContent(/Sell \d+\.\d+ ETH/);
  await expect.element(page.getByTestId(IDs.CONFIRM)).toBeEnabled();
  await page.getByTestId(IDs.CONFIRM).click();
  await expect.element(page.getByText('ETH sold')).toBeVisible();
  expect(await chain.getBalance({ address: wallet })).toBeLessThan(parseEther('0.01'));
});

it('says that a coin does not even cover the fee when all of it is to be sold', async () => {
  onTestFinished(async () => {
    await control.setScenario('vigilo', 'normal');
    await createTestClient({ mode: 'anvil', transport }).setBalance({ address: wallet, value: parseEther('100') });
  });
  await control.setScenario('vigilo', 'down');
  await createTestClient({ mode: 'anvil', transport }).setBalance({ address: wallet, value: parseEther('0.0004') });
  await renderFeature({ sheets: QUICK_BUY_SHEETS }, testWallets.funded);
  open({ address: ZERO_ADDRESS, symbol: 'ETH', name: 'Ethereum' });
  await page.getByTestId(`${IDs.MODE}-sell`).click();
  await expect.element(page.getByTestId(IDs.quickAmount(3))).toBeEnabled();
  await page.getByTestId(IDs.quickAmount(3)).click();
  await expect.element(page.getByTestId(IDs.CONFIRM)).toHaveTextContent('Not enough ETH for the network fee');
});

it('asks for another account if the selected one cannot receive what is bought', async () => {
  await renderFeature({ sheets: QUICK_BUY_SHEETS }, testWallets.new);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await bringMoxelAccountsUpToDate();
  const { from } = await addPayingAccount();
  const { AccountsController } = Engine.context;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(from)!.id);
  open({ address: `${SolScope.Mainnet}/slip44:501`, symbol: 'SOL', name: 'Solana' }, SolScope.Mainnet);
  await expect.element(page.getByTestId(IDs.CONFIRM)).toHaveTextContent('Choose another account');
});

const open = (
  { address, symbol, name }: { address: string; symbol: string; name: string },
  chain: CaipChainId = 'eip155:1',
) =>
  NavigationHolder.navigation?.navigate(
    ...createQuickBuyNavDetails({
      target: { tokenAddress: address, tokenSymbol: symbol, tokenName: name, chain },
      analyticsContext: { source: 'asset_details' },
    }),
  );
