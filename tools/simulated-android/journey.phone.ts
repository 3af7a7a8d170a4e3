import { connectToChain, controlWorld, payOnEthereum, stablecoins } from 'local-world';
import { type Address, erc20Abi, parseEther } from 'viem';
import { expect, it } from 'vitest';
import { AmountEntrySelectorsIDs as Entry } from '~/components/UI/AmountEntry/testIds';
import { BridgeViewSelectorsIDs as Swap } from '~/components/UI/Bridge/testIds';
import { HomepageActionButtonsGridTestIds as Home } from '~/components/UI/Homepage/testIds';
import {
  PerpsTransactionsSelectorsIDs as History,
  PerpsHomeViewSelectorsIDs as Perps,
} from '~/components/UI/Perps/testIds';
import { getAssetTestId, WalletViewSelectorsIDs } from '~/components/UI/Tokens/testIds';
import { ConfirmationSelectorsIDs as Confirmation } from '~/screens/Confirmations/testIds';
import { LoginViewSelectors as Login } from '~/screens/Login/testIds';
import {
  ManualBackUpStepsSelectorsIDs as Backup,
  OnboardingSelectorIDs as Landing,
  OptinMetricsSelectorsIDs as Metrics,
  ChoosePasswordSelectorsIDs as Password,
  OnboardingSheetSelectorIDs as Sheet,
  SkipAccountSecurityModalSelectorsIDs as Skip,
  OnboardingSuccessSelectorIDs as Success,
} from '~/screens/Onboarding/testIds';
import {
  SendAmountSelectorsIDs as Amount,
  SendAssetSelectorsIDs as Asset,
  SendRecipientSelectorsIDs as Recipient,
} from '~/screens/Send/testIds';
import { openPhone } from './openPhone';
import type { Fate } from './SimulatedNetwork';

const PASSWORD = 'otter plinth marzipan';
const FRIEND: Address = `0x${'7c4e'.repeat(10)}`;

it('the Android app makes a wallet, is paid, pays, comes back after it was killed in a payment, trades, and withdraws', async () => {
  const { network, world, readFile, press, type, waitFor, pass, restart, words } = await openPhone();
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  const sumsOf = async (address: Address) => ({
    coins: await chain.getBalance({ address }),
    sent: await chain.getTransactionCount({ address }),
  });
  const unlock = async () => {
    await type(Login.PASSWORD_INPUT, PASSWORD);
    await press(Login.LOGIN_BUTTON_ID);
    await waitFor(WalletViewSelectorsIDs.ACCOUNT_PICKER);
  };
  const pay = async (amount: string) => {
    await press(Home.SEND_BUTTON, Asset.row('ETH', '0x1'), ...[...amount].map(Amount.key), Amount.CONTINUE_BUTTON);
    await type(Recipient.ADDRESS_INPUT, FRIEND);
    await press(Recipient.REVIEW_BUTTON, Confirmation.CONFIRM_BUTTON);
  };

  await press(Landing.NEW_WALLET_BUTTON, Sheet.IMPORT_SEED_BUTTON);
  await type(Password.NEW_PASSWORD_INPUT_ID, PASSWORD);
  await type(Password.CONFIRM_PASSWORD_INPUT_ID, PASSWORD);
  await press(Password.I_UNDERSTAND_CHECKBOX_ID, Password.SUBMIT_BUTTON_ID, Password.INVITER_SKIP_BUTTON_ID);
  await press(Backup.REMIND_ME_LATER_BUTTON, Skip.iOS_SKIP_BACKUP_BUTTON_ID, Skip.SKIP_BUTTON);
  await press(Metrics.DECLINE_BUTTON, Success.DONE_BUTTON);
  await waitFor(WalletViewSelectorsIDs.ACCOUNT_PICKER);

  const { accounts, selectedAccount } = readFile('persist-AccountsController').internalAccounts;
  const me: Address = accounts[selectedAccount].address;
  await payOnEthereum({ worldUrl: world.url, address: me });
  await waitFor(getAssetTestId('ETH'));

  // The payment gets out, and its answer does not come back.
  network.decide(/eth_sendRawTransaction/, 'unanswered');
  await pay('0.25');
  await pass(10_000);
  await chain.mine({ blocks: 1 });
  expect(await sumsOf(FRIEND)).toEqual({ coins: parseEther('0.25'), sent: 0 });
  expect(await sumsOf(me)).toMatchObject({ sent: 1 });

  // This time the app is killed before the answer has come.
  network.decide(/eth_sendRawTransaction/, 'awaited');
  await pay('1.5');
  await pass(1000);
  restart();
  await unlock();
  await pass(10_000);
  await chain.mine({ blocks: 1 });
  await pass(60_000);
  expect(await sumsOf(FRIEND)).toEqual({ coins: parseEther('1.75'), sent: 0 });
  expect(await sumsOf(me)).toMatchObject({ sent: 2 });
  const { transactions } = readFile('persist-TransactionController');
  expect(transactions.map(({ status }: { status: string }) => status)).toEqual(['confirmed', 'confirmed']);

  // The quotes come as a stream, which a phone reads in a way of its own.
  await press(Home.SWAP_BUTTON, ...[...'0.5'].map(Amount.key));
  await pass(5000);
  // Reviews the trade, then confirms it.
  await press(Swap.CONFIRM_BUTTON, Swap.CONFIRM_BUTTON);
  await pass(5000);
  await chain.mine({ blocks: 1 });
  const { address } = stablecoins.usdc;
  const bought = await chain.readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [me] });
  expect(bought).toBeGreaterThan(1_000_000_000n);

  // The exchange sends the dollars, but its answer is lost. If the app reported a failure, the user would send them
  // again.
  await controlWorld(world.url).run('hyperliquid', 'credit', { wallet: me, dollars: '1000' });
  await press(Home.PERPS_BUTTON, Perps.WITHDRAW_BUTTON, Perps.WITHDRAW_AS_BUTTON, Entry.percent(50));
  await press(Entry.CONTINUE_BUTTON);
  network.decide(/sendAsset/, 'unanswered');
  await press(Confirmation.CONFIRM_BUTTON);
  await pass(20_000);
  const arrived = await connectToChain({ worldUrl: world.url, chainId: 42161 }).readContract({
    address: stablecoins.arbitrumUsdc.address,
    abi: erc20Abi,
    functionName: 'balanceOf',
    args: [me],
  });
  expect(Number(arrived) / 1e6).toBeCloseTo(500, -1);
  await press('perps-more-transactions', `${History.TAB}money`);
  await pass(1000);
  expect(words()).toContain('Withdrew 500.00 USDC | Completed');
  expect(network.askedWithCookies).toEqual([]);
});

it.each<Fate>(['unsent', 'unanswered', 'cut off'])(
  'what was told to a service may be told again when the request is %s',
  async (fate) => {
    const { network, load } = await openPhone();
    const { fetchVornData } = load<typeof import('~/util/vorn')>('app/util/vorn/index.ts');
    const { isRetryablePaymentSyncError } = load<typeof import('~/core/VornWorkflows/paymentEvidence')>(
      'app/core/VornWorkflows/paymentEvidence.ts',
    );
    network.decide(/public\/config/, fate);
    const failure = await fetchVornData('/api/v1/public/config').catch((error: unknown) => error);
    expect(failure).toMatchObject({ name: 'ConnectionLostError' });
    expect(isRetryablePaymentSyncError(failure)).toBe(true);
  },
);
