import { ActivityReader, TransactionGroupIndex } from '@nembra/activity-formatting';
import { emptyCardHomeData } from '@nembra/card-controller';
import { type Delegation, encodeRedeemDelegations } from '@nembra/delegation-controller';
import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { takesAnyAmount } from '@nembra/transaction-pay-controller';
import { accountOf, type connectToChain, type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { kusd, MONEY_CHAIN_ID, moneyContracts } from 'local-world/addresses';
import { encodeFunctionData, erc20Abi, parseAbi, parseEther } from 'viem';
import { afterAll, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type Payer, startPayer } from '~/test/startPayer';

const owner = testWallets.funded.addresses[0].toLowerCase() as Hex;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let ethereum: ReturnType<typeof connectToChain>;
let monad: ReturnType<typeof connectToChain>;
let wallet: Payer;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [ethereum, monad],
  } = await startAppWorld(1, MONEY_CHAIN_ID));
  wallet = await startPayer();
}, 180_000);
afterAll(async () => {
  await wallet?.stop();
  await world.stop();
});

const readMoney = async () => {
  const { selectPrimaryMoneyAccount } = await import('~/selectors/moneyAccountController');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  return selectPrimaryMoneyAccount(ReduxService.store.getState())!.address;
};
const balanceOf = (token: Hex, holder: Hex) =>
  monad.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [holder] });
const mint = async (to: Hex, units: bigint) => {
  const data = encodeFunctionData({ abi: parseAbi(['function mint(address to, uint256 value)']), args: [to, units] });
  await monad.impersonateAccount({ address: owner });
  const hash = await monad.sendTransaction({ account: owner, chain: null, to: kusd.address, data });
  await monad.waitForTransactionReceipt({ hash });
};
/** Sends money to the account, which the service turns into shares. */
const save = async (units: bigint) => {
  const account = await readMoney();
  await control.setScenario('kravo', 'sweeps');
  onTestFinished(async () => void (await control.setScenario('kravo', 'normal')));
  await mint(account, units);
  await vi.waitFor(async () => expect(await balanceOf(kusd.address, account)).toBe(0n), 30_000);
};
const fetchBalance = async () => {
  const address = await readMoney();
  await wallet.MoneyAccountBalanceService.invalidateQueries();
  return wallet.MoneyAccountBalanceService.fetchBalanceWithFallback(address);
};

/** Starts a batch as the screens do, and then sets the typed amount. */
async function begin(kind: 'deposit' | 'withdrawal', amount: string): Promise<string> {
  const money = await import('./index');
  const { updateAtomicBatchData } = await import('~/util/transaction-controller');
  const chainId = '0x8f';
  const isDeposit = kind === 'deposit';
  const calls = isDeposit
    ? await money.getMoneyAccountDepositTransactionsData(chainId, '0')
    : await money.getMoneyAccountWithdrawTransactionsData(chainId, '0');
  const types = isDeposit
    ? (['tokenMethodApprove', 'moneyAccountDeposit'] as const)
    : (['moneyAccountWithdraw', 'tokenMethodTransfer'] as const);
  const transactions = calls.map((params, index) => ({ params, type: types[index] }));
  const transaction = await money.addMoneyBatch({ from: await readMoney(), chainId, transactions });
  const updates = isDeposit
    ? await money.updateMoneyAccountDepositTokenAmount(transaction, amount)
    : await money.updateMoneyAccountWithdrawTokenAmount(transaction, amount);
  for (const { nestedTransactionIndex: transactionIndex, transactionData } of updates) {
    await updateAtomicBatchData({ transactionId: transaction.id, transactionIndex, transactionData });
  }
  return transaction.id;
}

it('has an address that the recovery phrase alone restores', async () => {
  expect(await readMoney()).toBe('0x7EDdA23C99380037914cFBD04955cf5c1Bf39A95');
});

describe('the upgrade, which signs without asking', () => {
  const upgrade = async () => wallet.MoneyAccountUpgradeController.upgrade(await readMoney());
  const listDelegations = () => wallet.AuthenticatedUserStorageService.listDelegations();

  it.each(['hostile', 'other-chain'])(
    'signs nothing for a service that is %s, and does not try again',
    async (scenario) => {
      onTestFinished(async () => {
        await control.setScenario('kravo', 'normal');
        wallet.MoneyAccountUpgradeController.clearState();
      });
      await wallet.KravoApiService.invalidateQueries();
      await control.setScenario('kravo', scenario);
      const sign = vi.spyOn(wallet.KeyringController, 'signEip7702Authorization');
      await expect(upgrade()).rejects.toMatchObject({ name: 'MoneyAccountUpgradeStepError', terminal: true });
      expect(sign).not.toHaveBeenCalled();
      expect(await listDelegations()).toEqual([]);
      await upgrade();
      await wallet.KravoApiService.invalidateQueries();
    },
  );

  it('finishes what was begun, repeats no step, and lets the service only buy shares for the account', async () => {
    const account = await readMoney();
    const { AuthenticatedUserStorageService, KravoApiService } = wallet;
    // The service may answer this later, so the failure is not final.
    vi.spyOn(KravoApiService, 'getServiceDetails').mockResolvedValueOnce([]);
    await expect(upgrade()).rejects.toMatchObject({ terminal: false });
    const steps = [
      [KravoApiService, 'associateAddress'],
      [KravoApiService, 'createUpgrade'],
      [KravoApiService, 'verifyDelegation'],
      [AuthenticatedUserStorageService, 'createDelegation'],
      [KravoApiService, 'createIntents'],
    ] as unknown as [Record<string, (...given: unknown[]) => Promise<unknown>>, string][];
    for (const [service, method] of steps) {
      const work = service[method]!.bind(service);
      vi.spyOn(service, method).mockImplementationOnce(async (...given) => {
        await work(...given);
        throw new Error('Killed before the answer');
      });
      await expect(upgrade()).rejects.toThrow('Killed before the answer');
    }
    await upgrade();
    expect(await monad.getCode({ address: account })).toMatch(/^0xef0100/);
    // Simulates an app that was killed before it could record that all steps were done.
    wallet.MoneyAccountUpgradeController.clearState();
    await wallet.KravoApiService.invalidateQueries();
    await upgrade();
    const delegations = await listDelegations();
    expect(delegations).toHaveLength(2);
    expect(await wallet.KravoApiService.getIntentsByAddress(account)).toHaveLength(1);

    const { getDeleVantroEnvironment } = await import('~/util/transactions');
    const { DelegationManager } = getDeleVantroEnvironment(MONEY_CHAIN_ID);
    const redeemer = accountOf('kravo');
    const redeem = (signedDelegation: Delegation, target: Hex, callData: Hex) => {
      const data = encodeRedeemDelegations([[signedDelegation]], [[{ target, value: 0n, callData }]]);
      return monad.call({ account: redeemer.address, to: DelegationManager, data });
    };
    const approve = { abi: erc20Abi, functionName: 'approve' } as const;
    const showVault = encodeFunctionData({ ...approve, args: [moneyContracts.vault, 1n] });
    await redeem(delegations[0]!.signedDelegation, kusd.address, showVault);
    const steal = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [redeemer.address, 1n] });
    const approveThief = encodeFunctionData({ ...approve, args: [redeemer.address, 1n] });
    for (const target of [kusd.address, moneyContracts.vault, moneyContracts.teller]) {
      for (const callData of [steal, approveThief]) {
        for (const { signedDelegation } of delegations) {
          await expect(redeem(signedDelegation, target, callData)).rejects.toThrow();
        }
      }
    }

    const had = await balanceOf(moneyContracts.vault, account);
    await save(5_000_000n);
    expect(await balanceOf(moneyContracts.vault, account)).toBeGreaterThan(had);
  });
});

/** Approves the next transaction that the wallet shows. */
async function agree(work: Promise<unknown>): Promise<void> {
  const find = () => wallet.TransactionController.state.transactions.find(({ status }) => status === 'unapproved');
  const answer = async () => {
    // The account has no coins, so the approval needs a known sponsor for the gas.
    await vi.waitFor(() => expect(find()?.isGasFeeSponsored).toBe(true), 30_000);
    await wallet.approve(find()!.id);
  };
  await Promise.race([work, answer()]);
  await work;
}

async function payByCard(account: Hex): Promise<void> {
  const { linkMoneyAccountCard, unlinkMoneyAccountCard } = await import(
    '~/components/UI/MoneyAccount/card/moneyAccountCard'
  );
  const { describeWaitingApproval } = await import('~/core/Card');
  const [email, password] = ['saver@example.com', 'a long enough password'];
  // The card spends the account's own dollars already, and may take this much of them.
  const funded = { address: owner, amount: '100', limit: '12.5' };
  await control.run('baanx', 'addCardholder', { email, password, region: 'international', funded });
  const { CardController, MoneyAccountApiDataService, MoneyAccountBalanceService } = wallet;
  await CardController.initiateAuth({ country: 'DE' });
  await CardController.submitCredentials({ type: 'email_password', email, password });
  await agree(linkMoneyAccountCard({ limit: '20' }));
  const buy = (amount: string) =>
    control.run('baanx', 'purchase', { email, amount, merchant: 'Bakery', category: 'FOOD' });
  // A share is worth more than a dollar, but the limit holds in dollars.
  expect(await buy('20.01')).toMatchObject({ status: 'DECLINED' });
  expect(await buy('12.5')).toMatchObject({ status: 'COMPLETED' });
  const { items } = await MoneyAccountApiDataService.fetchHistory(account);
  expect(items).toMatchObject([{ kind: 'card', chainId: '0x8f' }]);
  expect(Number(items[0]?.amount)).toBeCloseTo(12_500_000, -2);
  const [shares, { balance: cashback }] = [
    await balanceOf(moneyContracts.vault, account),
    await CardController.getCashbackWallet(),
  ];
  await CardController.withdrawCashback({ amount: cashback });
  expect(await balanceOf(moneyContracts.vault, account)).toBeGreaterThan(shares);
  await agree(unlinkMoneyAccountCard());
  expect(await buy('13')).toMatchObject({ status: 'DECLINED' });

  // A higher approval that was never reported must not remain in place of the limit that is shown now.
  await control.setScenario('baanx', 'failing', { only: '/post-approval' });
  await expect(agree(linkMoneyAccountCard({ limit: '500' }))).rejects.toThrow();
  expect(describeWaitingApproval()).toContain('(Money account)');
  await control.setScenario('baanx', 'normal');
  await agree(linkMoneyAccountCard({ limit: '20' }));
  expect(await buy('25')).toMatchObject({ status: 'DECLINED' });
  await agree(unlinkMoneyAccountCard());

  // A node that reports worthless shares must not raise the approved amount, and an issuer that does not answer must
  // not keep its allowance.
  vi.spyOn(MoneyAccountBalanceService, 'getExchangeRate').mockResolvedValueOnce({ rate: '1' });
  await control.setScenario('baanx', 'failing', { only: '/post-approval' });
  await expect(agree(linkMoneyAccountCard({ limit: '20' }))).rejects.toThrow();
  await control.setScenario('baanx', 'normal');
  // The approval is on chain, so the user is not asked for a second one.
  await control.setScenario('baanx', 'failing', { only: '/priority' });
  expect(await linkMoneyAccountCard({ limit: '20' })).toEqual({ isFirst: false });
  await control.setScenario('baanx', 'normal');
  expect(await linkMoneyAccountCard({ limit: '20' })).toEqual({ isFirst: true });
  expect(await buy('25')).toMatchObject({ status: 'DECLINED' });
  expect(await buy('1')).toMatchObject({ status: 'COMPLETED' });
  await control.setScenario('baanx', 'failing');
  await agree(unlinkMoneyAccountCard());
  const shown = CardController.state.cardHomeData?.fundingAssets.find(({ chainId }) => chainId === 'eip155:143');
  expect(shown).toMatchObject({ status: 'inactive', spendableBalance: '0' });
  await control.setScenario('baanx', 'normal');
  expect(await buy('13')).toMatchObject({ status: 'DECLINED' });
}

it('takes a deposit paid with the coin of another chain, earns interest, and pays everything out again', async () => {
  const account = await readMoney();
  const before = await balanceOf(moneyContracts.vault, account);
  const { totalBalance: start } = await fetchBalance();
  const id = await begin('deposit', '50');
  await wallet.payWith(id, ZERO_ADDRESS);
  await wallet.approve(id);
  await wallet.settle(id, { status: 'confirmed' });
  expect((await balanceOf(moneyContracts.vault, account)) - before).toBe((50_000_000n * 1_000_000n) / 1_034_117n);
  expect(Number((await fetchBalance()).totalBalance)).toBeGreaterThanOrEqual(Number(start) + 49_999_998);

  await control.run('money-account', 'changeRate', { percent: 2 });
  await mint(account, 7_000_000n);
  const { kusdBalance, totalBalance } = await fetchBalance();
  expect(kusdBalance).toBe('7000000');
  expect(Number(totalBalance)).toBeGreaterThan(Number(start) + 57_990_000);
  await payByCard(account);

  // One part arrives as the coin of another chain, at the user's own account, which has no coins on the vault's chain.
  await monad.setBalance({ address: owner, value: 0n });
  const asCoin = await begin('withdrawal', '10');
  wallet.pay.updateTransactionConfig({ transactionId: asCoin, isPostQuote: true });
  await wallet.payWith(asCoin, ZERO_ADDRESS);
  const coins = await ethereum.getBalance({ address: owner });
  await wallet.approve(asCoin);
  await wallet.settle(asCoin, { status: 'confirmed' });
  expect(Number((await ethereum.getBalance({ address: owner })) - coins) / 1e18).toBeCloseTo(10 / 2500, 3);

  const { totalBalance: rest } = await fetchBalance();
  const had = await balanceOf(kusd.address, owner);
  const out = await begin('withdrawal', (Number(rest) / 1e6).toFixed(6));
  // Uses the screen's settings: the money could arrive as any token, and kUSD itself is chosen.
  wallet.pay.updateTransactionConfig({ transactionId: out, isPostQuote: true });
  wallet.pay.updatePaymentToken({ transactionId: out, tokenAddress: kusd.address, chainId: '0x8f' });
  await vi.waitFor(() => expect(wallet.pay.state.transactionData[out]?.isLoading).toBe(false));
  expect(wallet.pay.state.transactionData[out]?.sourceAmounts).toEqual([]);
  await wallet.approve(out);
  await wallet.settle(out, { status: 'confirmed' });
  expect(await balanceOf(kusd.address, owner)).toBe(had + BigInt(rest));
  expect(Number((await fetchBalance()).totalBalance)).toBeLessThan(10_000);

  // The payments appear in the activity of the user's own account, although the money account has sent them all.
  const told = readActivity().filter(({ type }) => /^money/.test(type));
  expect(told.map(({ data, status, type }) => [type, status, data.token?.amount])).toEqual([
    ['moneyWithdrawFunds', 'success', rest],
    ['moneyWithdrawFunds', 'success', '10000000'],
    ['moneyAddFunds', 'success', '50000000'],
  ]);
});

it('takes a whole balance of coins as a deposit, less the fees, and says how much has come', async () => {
  const { totalBalance: before } = await fetchBalance();
  await monad.setBalance({ address: owner, value: 0n });
  await ethereum.setBalance({ address: owner, value: parseEther('0.1') });
  const id = await begin('deposit', '250');
  wallet.pay.updateTransactionConfig({ transactionId: id, isMaxAmount: takesAnyAmount(wallet.read(id)!) });
  const { totals } = await wallet.payWith(id, ZERO_ADDRESS);
  expect(Number(totals!.total.usd)).toBeLessThanOrEqual(250);
  await wallet.approve(id);
  await wallet.settle(id, { status: 'confirmed' });
  expect(await ethereum.getBalance({ address: owner })).toBeLessThan(parseEther('0.001'));
  await ethereum.setBalance({ address: owner, value: parseEther('100') });
  expect(await balanceOf(kusd.address, await readMoney())).toBe(0n);
  const saved = Number((await fetchBalance()).totalBalance) - Number(before);
  expect(saved).toBeGreaterThan(245_000_000);
  expect(Math.abs(Number(readActivity()[0]?.data.token?.amount) - saved)).toBeLessThan(10);
});

it('refunds the payment when the rate moves further than a deposit allows', async () => {
  const account = await readMoney();
  const id = await begin('deposit', '20');
  await wallet.payWith(id, ZERO_ADDRESS);
  const coins = await ethereum.getBalance({ address: owner });
  await control.run('money-account', 'changeRate', { percent: 5 });
  await wallet.approve(id).catch(() => undefined);
  await wallet.settle(id, { status: 'failed', error: { code: 'refunded' } });
  expect(await balanceOf(kusd.address, account)).toBe(0n);
  // Only the network fee is lost: a thousandth of a coin at most.
  expect(coins - (await ethereum.getBalance({ address: owner }))).toBeLessThan(10n ** 15n);
});

it('does not treat the money account of another phrase, which can also fund the card, as its own', async () => {
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const { selectCardFundingTokens } = await import('~/selectors/cardController');
  const state = ReduxService.store.getState();
  const { backgroundState } = state.engine;
  const countEntries = (walletAddress: Hex) => {
    const asset = { symbol: 'vkUSD', chainId: 'eip155:143', address: moneyContracts.vault, walletAddress };
    const CardController = {
      ...backgroundState.CardController,
      cardHomeData: { ...emptyCardHomeData(), fundingAssets: [{ ...asset, status: 'limited', priority: 1 }] },
    };
    const engine = { backgroundState: { ...backgroundState, CardController } };
    return selectCardFundingTokens({ ...state, engine } as typeof state).filter((one) => one.isMoneyAccountEntry)
      .length;
  };
  expect([countEntries(await readMoney()), countEntries(moneyContracts.teller)]).toEqual([1, 0]);
});

it('after a restart still takes off a withdrawal once that waits for its block', async () => {
  const { limitToSpendable } = await import('./index');
  const readSpendable = async () => {
    const { totalBalance } = await fetchBalance();
    return Number(limitToSpendable({ units: BigInt(totalBalance), readAt: Date.now() })) / 1e6;
  };
  await monad.setBalance({ address: owner, value: 10n ** 18n });
  await mint(await readMoney(), 30_000_000n);
  const had = await readSpendable();
  const id = await begin('withdrawal', '10');
  await control.setBlocks({ chainId: MONEY_CHAIN_ID, blocks: 'manual' });
  void wallet.approve(id);
  await wallet.settle(id, { relay: { isHandedOver: true } });
  await wallet.stop();
  wallet = await startPayer({ isNew: false });
  expect(await readSpendable()).toBeCloseTo(had - 10, 2);
  await control.setBlocks({ chainId: MONEY_CHAIN_ID, blocks: 'instant' });
  await wallet.settle(id, { status: 'confirmed' });
  expect(await readSpendable()).toBeCloseTo(had - 10, 2);
});

it('pays out all that is left while an earlier withdrawal waits for its block', async () => {
  const { limitToSpendable } = await import('./index');
  await save(20_000_000n);
  const { totalBalance } = await fetchBalance();
  const balance = { units: BigInt(totalBalance), readAt: Date.now() };
  await control.setBlocks({ chainId: MONEY_CHAIN_ID, blocks: 'manual' });
  const ids: string[] = [];
  for (const part of ['1', '2', '3', undefined]) {
    const id = await begin('withdrawal', part ?? (Number(limitToSpendable(balance)) / 1e6).toFixed(6));
    ids.push(id);
    void wallet.approve(id);
    await wallet.settle(id, { relay: { isHandedOver: true } });
  }
  await control.setBlocks({ chainId: MONEY_CHAIN_ID, blocks: 'instant' });
  for (const id of ids) await wallet.settle(id, { status: 'confirmed' });
  expect(Number((await fetchBalance()).totalBalance)).toBeLessThan(10);
});

it('reads money that has just come in as soon as the user refreshes the screen', async () => {
  const { refetchMoneyAccount } = await import('./index');
  const { reactQueryService } = await import('~/core/ReactQueryService');
  const account = await readMoney();
  const queryKey = ['MoneyAccountBalanceService:fetchBalanceWithFallback', account];
  const readTotal = async () =>
    Number((await reactQueryService.queryClient.fetchQuery<{ totalBalance: string }>({ queryKey })).totalBalance);
  const had = await readTotal();
  await mint(account, 5_000_000n);
  await refetchMoneyAccount();
  expect(await readTotal()).toBeGreaterThanOrEqual(had + 5_000_000);
});

const readActivity = () =>
  new ActivityReader({
    address: owner,
    getNativeAssetSymbol: () => undefined,
    getTokenMetadata: () => undefined,
    isVouchedFor: () => true,
  }).read(
    { local: new TransactionGroupIndex().update(wallet.TransactionController.state.transactions), api: [] },
    { limit: 50 },
  ).items;
