/*
 * Runs approval requests through the wallet's confirmation screen in a real browser and checks
 * both the words the user reads and the allowance that ends up on chain. Each test opens its own
 * wallet, sends requests with `ask`, and finds its way on the page by test id. `call` builds the
 * requests from one ABI, and `setCap` drives the limit editor. Where a loop sends several
 * requests, each confirmation must be gone before the next one opens, or a lookup could match the
 * previous page.
 */
import type { Hex } from '@nembra/primitives';
import { permitContracts, screenedAddresses, tokens } from 'local-world/addresses';
import { encodeFunctionData, maxUint160, maxUint256, parseAbi } from 'viem';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { describeOwnTransaction } from '~/components/UI/Activity';
import { lendingPools } from '~/constants/earn';
import { KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';
import { Engine } from '~/core/Engine';
import { openPayingWallet } from '~/test/openPayingWallet';
import {
  ApproveComponentIDs as CapIDs,
  ConfirmationSelectorsIDs as IDs,
  ConfirmationInfoComponentIDs as Infos,
  ConfirmationRowComponentIDs as Rows,
} from '../testIds';

const SITE = 'https://harbor.example';
const byId = (testId: string) => page.getByTestId(testId);
const see = (testId: string, text: string | RegExp) => expect.element(byId(testId)).toHaveTextContent(text);
const gone = (testId: string) => expect.element(byId(testId)).not.toBeInTheDocument();
/**
 * A new random address at each call, so no earlier run can have left an allowance for it.
 */
const stranger = () => privateKeyToAddress(generatePrivateKey());

const { dollar, mute, sharedAllowances, ticket } = permitContracts;
const ownPool = lendingPools.find(({ chainId }) => chainId === 1)!.pool;
/**
 * `approve` and `allowance` each appear twice. viem picks the overload by the arguments, so their
 * number decides whether the token's or the shared contract's function is meant.
 */
const ABI = parseAbi([
  'function approve(address, uint256)',
  'function approve(address, address, uint160, uint48)',
  'function increaseAllowance(address, uint256)',
  'function decreaseAllowance(address, uint256)',
  'function setApprovalForAll(address, bool)',
  'function allowance(address, address) view returns (uint256)',
  'function allowance(address, address, address) view returns (uint160, uint48, uint48)',
]);
/**
 * `as never` switches off viem's check of the name against the arguments, so a wrong argument
 * shows up only when the test runs.
 */
const call = (functionName: string, ...args: unknown[]) =>
  encodeFunctionData({ abi: ABI, functionName, args } as never) as Hex;

/**
 * The sheet closes only after the save has finished without an error. Waiting for it to go
 * therefore keeps a following click on Confirm from racing the edit.
 */
async function setCap(typed: string) {
  await byId(CapIDs.EDIT_SPENDING_CAP_BUTTON).click();
  await byId(CapIDs.SPENDING_CAP_INPUT).fill(typed);
  await byId(CapIDs.SAVE_SPENDING_CAP_BUTTON).click();
  await gone(CapIDs.EDIT_SPENDING_CAP_MODAL);
}

it('sets exactly the typed limit on chain, whichever method sets it', async () => {
  const { ask, chain, from } = await openPayingWallet();
  const spender = stranger();
  const readAllowance = (address: Hex) =>
    chain.readContract({ address, abi: ABI, functionName: 'allowance', args: [from, spender] });

  // The first three rows share a token and a spender and build on each other, so their order
  // matters: 12.5 is set, 2 more makes 14.5, and 4.5 less makes 10. At six decimals, 12.5 is
  // 12_500_000n. The amounts in the calls differ from the typed ones, so a passing row proves that
  // the edit replaced them. The last token has no decimals, hence 12 is 12n.
  for (const { data, to, gas, typed, shown, limit = 'Permission for', left } of [
    {
      to: dollar.address,
      data: call('approve', spender, maxUint256),
      typed: '12,5',
      shown: '12.5 PUSD',
      left: 12_500_000n,
    },
    {
      to: dollar.address,
      data: call('increaseAllowance', spender, 1n),
      typed: '2',
      shown: /rises by2 PUSD/,
      limit: 'New limit14.5 PUSD',
      left: 14_500_000n,
    },
    {
      to: dollar.address,
      data: call('decreaseAllowance', spender, 1n),
      typed: '4.5',
      shown: /falls by4.5 PUSD/,
      limit: 'New limit10 PUSD',
      left: 10_000_000n,
    },
    {
      to: ticket.address,
      data: call('approve', spender, 900n),
      gas: '0x7530',
      typed: '12',
      shown: '12 PTICKET',
      left: 12n,
    },
  ]) {
    // `result` is awaited only after the click on Confirm, since the hash comes from sending the
    // transaction. The last row alone brings a gas limit, 0x7530 or 30,000, which the edit has to
    // compare with a fresh estimate.
    const { result } = await ask({ to, data, gas: gas as Hex }, { origin: SITE });
    await setCap(typed);
    await see(Rows.ALLOWANCE, shown);
    await see(Rows.APPROVAL, limit);
    await byId(IDs.CONFIRM_BUTTON).click();
    // Without the receipt, the allowance could be read before the transaction is mined, and the
    // next row would start from an old limit.
    await chain.waitForTransactionReceipt({ hash: (await result) as Hex });
    expect(await readAllowance(to)).toBe(left);
    await gone(IDs.CONTAINER);
  }

  // Here the call goes to the shared contract and the token is its first argument. The largest
  // uint160 counts as unlimited, and the last argument is the end of the permission in Unix
  // seconds.
  const shared = call('approve', dollar.address, spender, maxUint160, 4_102_444_800);
  const { result } = await ask({ to: sharedAllowances, data: shared }, { origin: SITE });
  // `\s` accepts whichever space the date formatter puts before AM, which may be a narrow no-break
  // one.
  await see(Rows.APPROVAL, /All your PUSD.*Permission endsJan 1, 2100, 12:00\sAM UTC/);
  await setCap('12.5');
  await byId(IDs.CONFIRM_BUTTON).click();
  await chain.waitForTransactionReceipt({ hash: (await result) as Hex });
  const args = [from, dollar.address, spender] as const;
  // The edit must change the amount alone: the expiration is still the one the site asked for, and
  // the third value, the nonce, is not advanced by an approval.
  expect(await chain.readContract({ address: sharedAllowances, abi: ABI, functionName: 'allowance', args })).toEqual([
    12_500_000n,
    4_102_444_800,
    0,
  ]);
});

it('names an approval in its notification as Activity does', async () => {
  const { app, ask } = await openPayingWallet();
  const to = KUSD_TOKEN_ADDRESS_BY_CHAIN['0x1']!;
  for (const [amount, words] of [
    [maxUint256, 'Spending cap set · Unlimited kUSD'],
    [25_000_000n, 'Spending cap set · 25 kUSD'],
    [0n, 'Spending cap revoked · kUSD'],
  ] as const) {
    const { transactionMeta } = await ask({ to, data: call('approve', stranger(), amount) });
    await byId(IDs.CONFIRM_BUTTON).click();
    await gone(IDs.CONTAINER);
    // The status is passed in, so the test needs no receipt. The state is read anew at each poll,
    // because the store may change after the confirmation has closed.
    const describe = () => describeOwnTransaction(app.store.getState(), { id: transactionMeta.id, status: 'success' });
    await expect.poll(describe).toBe(words);
  }
});

it('names a site that asks for a permission, but not the wallet itself', async () => {
  const { ask } = await openPayingWallet();
  for (const origin of [SITE, undefined]) {
    await ask({ to: dollar.address, data: call('approve', ownPool, 5_000_000n) }, { origin });
    // This row has to be seen first: on a page that is not drawn yet, the count of titles would be
    // 0 as well, and the check for the wallet's own request would pass too early.
    await see(Rows.APPROVAL, 'Permission for');
    await expect.poll(() => byId(IDs.TITLE).elements().length).toBe(origin ? 1 : 0);
    await byId(IDs.CANCEL_BUTTON).click();
    await gone(IDs.CONTAINER);
  }
});

it('offers no limit where none can be set, and reads zero as a revocation', async () => {
  const { ask } = await openPayingWallet();
  const spender = stranger();
  for (const [to, data, words] of [
    [tokens.dollar.address, call('approve', spender, 25_000_000n), /lose .*That is 25% of your LUSD/],
    // The wallet knows this contract, but the site may still gain by the approval.
    [tokens.dollar.address, call('approve', ownPool, 25_000_000n), /lose .*That is 25% of your LUSD/],
    [mute.address, call('approve', spender, 5n), 'An unreadable amount of MUTE'],
    // The contract may be an old collectible, and this call would give away its item 0.
    [mute.address, call('approve', spender, 0n), 'An unreadable amount of MUTE'],
    [dollar.address, call('approve', spender, 0n), 'Nothing any more'],
    [dollar.address, call('setApprovalForAll', spender, true), 'All your'],
  ] as const) {
    await ask({ to, data }, { origin: SITE });
    await see(Infos.APPROVE, words);
    // Only this token has a limit to edit. The others fail one condition of the edit button each:
    // MUTE has no readable decimals, zero is a revocation, and `setApprovalForAll` carries no
    // amount.
    const hasLimit = to === tokens.dollar.address;
    const countButtons = () => byId(CapIDs.EDIT_SPENDING_CAP_BUTTON).elements().length;
    await expect.poll(countButtons).toBe(hasLimit ? 1 : 0);
    await byId(IDs.CANCEL_BUTTON).click();
    await gone(IDs.CONTAINER);
  }
});

it('screens an edited limit again, and says that a link has no verified sender', async () => {
  const { ask } = await openPayingWallet();
  const data = call('approve', screenedAddresses.suspicious, 5_000_000n);
  const { transactionMeta } = await ask({ to: dollar.address, data }, { origin: 'deeplink' });
  await see(IDs.TITLE, 'Nobody can verify who sent it');
  await see(IDs.CONTAINER, 'looks suspicious');
  await setCap('1');
  await see(Rows.ALLOWANCE, '1 PUSD');
  // Looked up by id at each poll, because `transactionMeta` was handed out before the edit.
  const current = () =>
    Engine.context.TransactionController.state.transactions.find(({ id }) => id === transactionMeta.id);
  // 0xf4240 is 1,000,000, which is 1 PUSD at six decimals. The first request carried 5,000,000, or
  // 0x4c4b40, so finding this value shows that the verdict belongs to the edited data.
  await expect.poll(() => JSON.stringify(current()?.securityAlertResponse?.req)).toContain('f4240');
  // Checked only after the poll, since before it the warning could still be the one from the first
  // screening.
  await see(IDs.CONTAINER, 'looks suspicious');
  await byId(IDs.CANCEL_BUTTON).click();
});
