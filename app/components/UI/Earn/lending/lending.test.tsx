import { mapLocalTransaction } from '@nembra/activity-formatting';
import { LENDING_POOL, lentTokens, stablecoins } from 'local-world/addresses';
import { erc20Abi, formatUnits, parseAbi, parseUnits } from 'viem';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { AmountEntrySelectorsIDs as amount } from '~/components/UI/AmountEntry/testIds';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { expectRoute } from '~/test/currentRoute';
import { openPayingWallet } from '~/test/openPayingWallet';
import { selectEarnTokens } from '../earnTokens/selectEarnTokens';
import { EARN_SCREENS } from '../routes';
import { EarnLendingSelectorsIDs as ids } from './testIds';

const { EARN, STAKING } = RouteNames;
const SOON = { timeout: 45_000 };
const { usdt } = stablecoins;
const [, { receipt }] = lentTokens[1] as [unknown, (typeof lentTokens)[number][number]];
const at = (testId: string) => page.getByTestId(testId).last();
const poolAbi = parseAbi([
  'function supply(address asset, uint256 amount, address onBehalfOf, uint16 referralCode)',
  'function borrow(address asset, uint256 amount, uint256 rateMode, uint16 referralCode, address onBehalfOf)',
]);

/** Opens a wallet whose selected account holds the given amount of USDT. */
async function openLender(units: bigint) {
  const wallet = await openPayingWallet({ screens: EARN_SCREENS });
  const { from, mint } = wallet;
  await mint(usdt.address, units);
  const { AccountsController, AccountTreeController, AssetsController, EarnController, TokensController } =
    Engine.context;
  const account = AccountsController.getAccountByAddress(from)!;
  const { wallets } = AccountTreeController.state.accountTree;
  const groups = Object.values(wallets).flatMap((one) => Object.values(one.groups));
  AccountTreeController.setSelectedAccountGroup(groups.find(({ accounts }) => accounts.includes(account.id))!.id);
  await expect.poll(() => EarnController.state.lending.markets.length, SOON).toBeGreaterThan(1);
  // Otherwise the token would only be found at the next poll.
  await TokensController.addToken({ ...usdt, networkClientId: 'mainnet' });
  await AssetsController.getAssets([account], { chainIds: ['eip155:1'], forceUpdate: true });
  const listEarnTokens = () => selectEarnTokens(wallet.app.store.getState()).map(({ symbol }) => symbol);
  await expect.poll(listEarnTokens, SOON).toContain('USDT');
  return wallet;
}

async function confirm(): Promise<void> {
  const button = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  await expect.element(button, SOON).toBeEnabled();
  await button.click();
}

type Lender = Awaited<ReturnType<typeof openLender>>;
type LocalToken = { address: string; symbol: string };

const readAllowance = ({ chain, from }: Lender) =>
  chain.readContract({
    address: usdt.address,
    abi: erc20Abi,
    functionName: 'allowance',
    args: [from, LENDING_POOL],
  });

function readActivity(type: 'lendingDeposit' | 'lendingWithdraw') {
  const record = Engine.context.TransactionController.state.transactions.find((one) => one.type === type)!;
  const records = { initialTransaction: record, primaryTransaction: record, transactions: [record] };
  return mapLocalTransaction({ ...records, hasCancelled: false, hasRetried: false });
}

function readKnownBalance(owner: string): string | undefined {
  const { id } = Engine.context.AccountsController.getAccountByAddress(owner)!;
  const balances = Object.entries(Engine.context.AssetsController.state.assetsBalance[id] ?? {});
  return balances.find(([assetId]) => assetId.toLowerCase().endsWith(usdt.address.toLowerCase()))?.[1].amount;
}

const press = async (testId: string) => {
  await expect.element(at(testId), SOON).toBeEnabled();
  await at(testId).click();
};

async function type(screen: typeof STAKING.STAKE | typeof STAKING.UNSTAKE, token: LocalToken, keys: string[]) {
  const params = { token: { address: token.address, chainId: '0x1', symbol: token.symbol } };
  NavigationHolder.navigation?.navigate('StakeScreens', { screen, params });
  for (const key of keys) await press(key);
  await press(amount.CONTINUE_BUTTON);
}

it('lends USDT over a standing allowance in three steps, and takes all of it back with its interest', async () => {
  const lender = await openLender(parseUnits('100', 6));
  const { chain, from, readTokenBalance } = lender;
  await chain.impersonateAccount({ address: from });
  const approval = { abi: parseAbi(['function approve(address, uint256)']), functionName: 'approve' } as const;
  const args = [LENDING_POOL, 5n] as const;
  await chain.writeContract({ ...approval, account: from, chain: null, address: usdt.address, args });
  await chain.mine({ blocks: 1 });

  await type(STAKING.STAKE, usdt, [amount.key('6'), amount.key('0')]);
  await expect.element(at(ids.CONFIRM_BUTTON), SOON).toBeEnabled();
  await press(ids.CONFIRM_BUTTON);
  await press(ConfirmationSelectorsIDs.CANCEL_BUTTON);
  for (const allowance of [0n, parseUnits('60', 6)]) {
    await press(ids.CONFIRM_BUTTON);
    await confirm();
    await expect.poll(() => readAllowance(lender), SOON).toBe(allowance);
    await expectRoute(EARN.LENDING_DEPOSIT_CONFIRMATION);
  }
  await press(ids.CONFIRM_BUTTON);
  await expect.element(page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON), SOON).toBeEnabled();
  await confirm();
  await expect.poll(() => readTokenBalance(receipt.address, from), SOON).toBeGreaterThan(parseUnits('59.9', 6));
  expect(await readAllowance(lender)).toBe(0n);
  await expectRoute(RouteNames.TRANSACTIONS_VIEW);

  await chain.increaseTime({ seconds: 30 * 86_400 });
  await chain.mine({ blocks: 1 });
  await type(STAKING.UNSTAKE, receipt, [amount.percent(100)]);
  await press(ids.CONFIRM_BUTTON);
  await chain.increaseTime({ seconds: 86_400 });
  await confirm();
  await expect.poll(() => readTokenBalance(receipt.address, from), SOON).toBe(0n);
  const held = await readTokenBalance(usdt.address, from);
  expect(held).toBeGreaterThan(parseUnits('100.1', 6));
  // Activity and the balance in the token list agree with the chain to the last unit.
  await expect.poll(() => readActivity('lendingWithdraw').status, SOON).toBe('success');
  const { sourceToken } = readActivity('lendingDeposit').data;
  const { destinationToken } = readActivity('lendingWithdraw').data;
  expect(parseUnits('100', 6) - BigInt(sourceToken!.amount!) + BigInt(destinationToken!.amount!)).toBe(held);
  await expect.poll(() => readKnownBalance(from), SOON).toBe(formatUnits(held, 6));
  const steps = Engine.context.TransactionController.state.transactions.map(({ type }) => type);
  // A rejected transaction leaves no record.
  expect(steps).toEqual([
    'tokenMethodIncreaseAllowance',
    'tokenMethodIncreaseAllowance',
    'lendingDeposit',
    'lendingWithdraw',
  ]);
}, 240_000);

it('shows how a withdrawal affects the loans now, not as they were at its review', async () => {
  const { chain, from, mint } = await openPayingWallet({ screens: EARN_SCREENS });
  await mint(usdt.address, parseUnits('100', 6));
  await chain.impersonateAccount({ address: from });
  const call = { account: from, chain: null, gas: 2_000_000n } as const;
  const approval = { address: usdt.address, abi: erc20Abi, functionName: 'approve' } as const;
  await chain.writeContract({ ...call, ...approval, args: [LENDING_POOL, parseUnits('100', 6)] });
  const pool = { ...call, address: LENDING_POOL, abi: poolAbi } as const;
  const lent = [usdt.address, parseUnits('100', 6), from, 0] as const;
  await chain.writeContract({ ...pool, functionName: 'supply', args: lent });

  const token = {
    address: receipt.address,
    chainId: '0x1',
    decimals: 6,
    symbol: receipt.symbol,
    name: receipt.symbol,
    balanceMinimalUnit: '100000000',
    experience: { type: 'STABLECOIN_LENDING', market: { protocol: 'aave', underlying: { address: usdt.address } } },
  };
  const params = {
    owner: from,
    token,
    amountTokenMinimalUnit: '20000000',
    amountFiat: '$20',
    lendingProtocol: 'aave',
    lendingContractAddress: LENDING_POOL,
    healthFactorSimulation: { before: 'INFINITE', after: 'INFINITE', risk: 'LOW' },
  };
  const loan = [usdt.address, parseUnits('40', 6), 2n, 0, from] as const;
  await chain.writeContract({ ...pool, functionName: 'borrow', args: loan });
  await chain.mine({ blocks: 1 });
  NavigationHolder.navigation?.navigate(EARN.ROOT, { screen: EARN.LENDING_WITHDRAWAL_CONFIRMATION, params });
  await expect.element(at(ids.HEALTH_FACTOR), SOON).toHaveTextContent('→');
});
