import type { AccountTransaction, ValueTransfer } from '@nembra/api-platform-client';
import { type Hex, setStakingContracts } from '@nembra/primitives';
import type { GasFeeToken, TransactionMeta } from '@nembra/transaction-controller';
import { encodeFunctionData, erc20Abi, maxUint256, pad, toHex } from 'viem';
import { describe, expect, it } from 'vitest';
import {
  type ActivityItem,
  ActivityReader,
  activityMatchesAssetId,
  computeIsEarliestNonce,
  feeToFiatNumber,
  getActivityFromTo,
  getGroupedActivityListItemKey,
  getLabelKeys,
  getLocalGroup,
  groupActivityListItems,
  type TradeHistory,
  TransactionGroupIndex,
  tokenToFiatNumber,
  wasCancelTooLate,
  withNewestPage,
  withOlderPage,
} from './index';

const ME: Hex = '0x1111111111111111111111111111111111111111';
const FRIEND: Hex = '0x2222222222222222222222222222222222222222';
const RELAY: Hex = '0x3333333333333333333333333333333333333333';
const TOKEN: Hex = '0xabcdabcdabcdabcdabcdabcdabcdabcdabcdabcd';
const WETH: Hex = '0xc02aaa39b223fe8d0a0e5c4f27ead9083c756cc2';
const TOKEN_ID = `eip155:1/erc20:${TOKEN}`;
const ETH_ID = 'eip155:1/slip44:60';
const MINED = { status: 'confirmed', txReceipt: { status: '0x1', gasUsed: '0xa', effectiveGasPrice: '0x3' } } as const;

const hashOf = (number: number) => toHex(number, { size: 32 });

type Changes = Partial<Omit<TransactionMeta, 'txParams'>> & { txParams?: Partial<TransactionMeta['txParams']> };

/** Makes a record of a 5 wei payment, with `number` as its time, hash and nonce. */
function record(number: number, { txParams, ...changes }: Changes = {}): TransactionMeta {
  return {
    id: `id-${number}`,
    chainId: '0x1',
    networkClientId: 'mainnet',
    type: 'simpleSend',
    status: 'submitted',
    time: number,
    hash: hashOf(number),
    txParams: { from: ME, to: FRIEND, value: '0x5', nonce: toHex(number), ...txParams },
    ...changes,
  };
}

const cancelOfFirst = (number: number, changes: Changes = {}) =>
  record(number, { type: 'cancel', ...changes, txParams: { to: ME, value: '0x0', nonce: '0x1' } });

const call = (type: TransactionMeta['type'], data: Hex, to = TOKEN) =>
  record(1, { type, ...MINED, txParams: { to, value: '0x0', data } });

function reported(number: number, changes: Partial<AccountTransaction> = {}): AccountTransaction {
  const { from = FRIEND, to = ME } = changes;
  return {
    chainId: 'eip155:1',
    hash: hashOf(number),
    timestamp: number,
    from,
    to,
    value: '5',
    isError: false,
    gasUsed: '10',
    effectiveGasPrice: '3',
    valueTransfers: [{ from, to, amount: '5', transferType: 'normal' }],
    ...changes,
  };
}

const tokens = (from: Hex, to: Hex, amount: string): ValueTransfer => ({
  from,
  to,
  amount,
  decimal: 6,
  symbol: 'TOK',
  contractAddress: TOKEN,
  transferType: 'erc20',
});

function coins(from: Hex, to: Hex, amount: string): ValueTransfer {
  return { from, to, amount, transferType: 'normal' };
}

const createReader = (address = ME) =>
  new ActivityReader({
    address,
    isFeeSponsored: (chainId) => chainId === '0x8f',
    getNativeAssetSymbol: () => 'ETH',
    // The account also holds the unlisted token, as after an airdrop.
    getTokenMetadata: (_chainId, token) => (token === WETH ? undefined : { symbol: 'TOK', decimals: 6 }),
    isVouchedFor: (_chainId, token) => token === TOKEN,
  });

function read(records: TransactionMeta[], api: AccountTransaction[] = [], address = ME) {
  return createReader(address).read({ local: new TransactionGroupIndex().update(records), api }, { limit: 50 }).items;
}

it('shows a plain row for an unreadable record, and keeps all others', () => {
  const unreadable = record(2, { type: 'batch', nestedTransactions: 'as an older version wrote it' as never });
  expect(read([record(1, MINED), { ...unreadable, ...MINED }])).toMatchObject([
    { type: 'contractInteraction', status: 'success', id: 'id-2', hash: hashOf(2) },
    { type: 'send', hash: hashOf(1) },
  ]);
});

it.each(['perps', 'predictions', 'money'] as const)(
  'recognises deposits to and withdrawals from %s that another phone made, but no lookalike token',
  (balance) => {
    const [converter, wallet] = [`0x${'99'.repeat(20)}`, FRIEND] as const;
    const reader = new ActivityReader({
      address: ME,
      getNativeAssetSymbol: () => 'ETH',
      getTokenMetadata: () => undefined,
      isVouchedFor: () => true,
      findBalance: (chainId, address, token) =>
        `${chainId} ${address} ${token}` === `eip155:1 ${wallet} ${TOKEN}` ? balance : undefined,
    });
    const forge = (transfer: ValueTransfer) => ({ ...transfer, contractAddress: WETH });
    const api = [
      [tokens(ME, wallet, '9')],
      [tokens(wallet, ME, '9')],
      [tokens(wallet, converter, '9'), tokens(converter, ME, '9')],
      [forge(tokens(wallet, ME, '9'))],
      [forge(tokens(wallet, converter, '9')), tokens(converter, ME, '9')],
      // Anybody can move none of another's tokens.
      [tokens(wallet, converter, '0'), tokens(converter, ME, '9')],
      [tokens(wallet, ME, '0'), tokens(converter, ME, '9')],
    ].map((valueTransfers, index) =>
      reported(9 - index, { from: index === 0 ? ME : converter, to: TOKEN, value: '0', valueTransfers }),
    );
    const { items } = reader.read({ local: new TransactionGroupIndex(), api }, { limit: 9 });
    const [added, withdrawn] = [`${balance}AddFunds`, `${balance}WithdrawFunds`];
    const received = Array.from({ length: 4 }, () => 'receive');
    expect(items.map(({ type }) => type)).toEqual([added, withdrawn, withdrawn, ...received]);
  },
);

it.each<{ name: string; type: string; changes: Partial<AccountTransaction> }>([
  { name: 'a call that carries coins', type: 'contractInteraction', changes: {} },
  {
    name: 'a call that gives change',
    type: 'contractInteraction',
    changes: { valueTransfers: [coins(ME, FRIEND, '5'), coins(FRIEND, ME, '2')] },
  },
  { name: 'coins alone', type: 'send', changes: { methodId: undefined } },
  { name: 'a transfer of tokens', type: 'send', changes: { to: TOKEN, valueTransfers: [tokens(ME, FRIEND, '5')] } },
  { name: 'coins that a relay has carried', type: 'send', changes: { to: WETH } },
])('reads $name, which only the accounts service reports, as "$type"', ({ type, changes }) => {
  const told = { from: ME, to: FRIEND, methodId: '0x12345678', valueTransfers: [coins(ME, FRIEND, '5')], ...changes };
  expect(read([], [reported(1, told as Partial<AccountTransaction>)])).toMatchObject([{ type }]);
});

it('recognises a swap by its transfers before the accounts service does', () => {
  const log = (address: Hex, from: Hex, to: Hex) => ({
    address,
    topics: [TRANSFER, pad(from), pad(to)],
    data: toHex(7),
  });
  const [taken, given] = [log(TOKEN, ME, FRIEND), log(FRIEND, FRIEND, ME)];
  const tell = (logs: object[]) =>
    read([
      record(1, { ...MINED, type: 'contractInteraction', txReceipt: { ...MINED.txReceipt, logs }, ...CALL } as never),
    ]);
  expect(tell([taken, given])).toMatchObject([
    { type: 'swap', data: { sourceToken: { amount: '7', symbol: 'TOK' }, destinationToken: { amount: '7' } } },
  ]);
  for (const logs of [[taken], [given], [taken, log(TOKEN, FRIEND, ME)]]) {
    expect(tell(logs)).toMatchObject([{ type: 'contractInteraction' }]);
  }
});

const TRANSFER = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';
const CALL = { txParams: { to: FRIEND, value: '0x0', data: '0x12345678' } };

describe('the records of one nonce', () => {
  const dropped = { status: 'dropped' } as const;
  const retry = (changes?: Changes) => record(2, { type: 'retry', ...changes, txParams: { nonce: '0x1' } });
  const cancelRetry = cancelOfFirst(3, { type: 'retry', ...MINED });
  const reverted = { status: 'failed', txReceipt: { ...MINED.txReceipt, status: '0x0' } } as const;

  it.each([
    ['waiting', [record(1)], 'pending', 1],
    ['sped up and waiting', [record(1), retry()], 'pending', 2],
    ['sped up', [record(1, dropped), retry(MINED)], 'success', 2],
    ['sped up too late', [record(1, MINED), retry(dropped)], 'success', 1],
    ['cancelled', [record(1, dropped), cancelOfFirst(2, MINED)], 'cancelled', 2],
    ['cancelled by a sped-up cancel', [record(1, dropped), cancelOfFirst(2, dropped), cancelRetry], 'cancelled', 3],
    ['cancelled too late', [record(1, MINED), cancelOfFirst(2, dropped)], 'success', 1],
    ['reverted before its cancel', [record(1, reverted), cancelOfFirst(2)], 'failed', 1],
    ['dropped', [record(1, dropped)], 'failed', 1],
    ['confirmed through a relay', [record(1, { ...MINED, isSmartTransaction: true })], 'success', 1],
    ['given up by a relay', [record(1, { status: 'cancelled', isSmartTransaction: true })], 'failed', 1],
  ])('are one payment: %s', (_name, records, status, counts) => {
    expect(read(records)).toMatchObject([
      { type: 'send', status, hash: hashOf(counts), timestamp: 1, data: { to: FRIEND, token: { amount: '0x5' } } },
    ]);
  });

  it.each([undefined, hashOf(7)])(
    'are one payment while no relay has said that it published another form than %s',
    (hash) => {
      const relay = { by: 'smartTransaction' as const, time: 1, hashes: [hashOf(7), hashOf(8)] };
      expect(read([record(1, { hash, relay })], [reported(8, { from: ME, to: FRIEND })])).toMatchObject([
        { status: 'pending', timestamp: 1 },
      ]);
    },
  );

  it.each([
    ['pending', {}],
    ['success', MINED],
  ])('show the new payment (%s) when a reorganisation removed an earlier one', (status, changes) => {
    const again = record(2, { ...changes, txParams: { nonce: '0x1' } });
    expect(read([record(1, MINED), again])).toMatchObject([{ status, hash: hashOf(2), timestamp: 2 }]);
  });

  it('mention a cancellation only if it came too late', () => {
    const isTooLate = (records: TransactionMeta[]) => wasCancelTooLate(getLocalGroup(read(records)[0]!)!);
    expect(isTooLate([record(1, MINED), cancelOfFirst(2, dropped)])).toBe(true);
    expect(isTooLate([record(1), cancelOfFirst(2)])).toBe(false);
    expect(isTooLate([record(1, MINED), retry(dropped)])).toBe(false);
  });

  it('are two items if a new payment reuses the nonce of a different failed one', () => {
    const again = record(2, { ...MINED, txParams: { nonce: '0x1', value: '0x9' } });
    const failed = record(1, { status: 'failed', replacedById: again.id });
    expect(read([failed, again])).toMatchObject([
      { status: 'success', data: { token: { amount: '0x9' } } },
      { status: 'failed', data: { token: { amount: '0x5' } } },
    ]);
    expect(read([failed, record(2, { ...MINED, txParams: { nonce: '0x1' } })])).toMatchObject([{ status: 'success' }]);
  });

  it('wait for earlier pending nonces, compared as numbers', () => {
    expect(computeIsEarliestNonce(record(16), [record(9), record(16)])).toBe(false);
    expect(computeIsEarliestNonce(record(16), [record(9, MINED), record(8, { chainId: '0xa' }), record(17)])).toBe(
      true,
    );
  });
});

describe('a call of the wallet', () => {
  const erc20 = (functionName: 'transfer' | 'approve', amount: bigint) =>
    encodeFunctionData({ abi: erc20Abi, functionName, args: [FRIEND, amount] });

  it.each([
    [
      call('tokenMethodTransfer', erc20('transfer', 7n)),
      'send',
      { to: FRIEND, token: { amount: '7', symbol: 'TOK', assetId: TOKEN_ID } },
    ],
    [call('tokenMethodApprove', erc20('approve', 7n)), 'approveSpendingCap', { to: FRIEND, token: { amount: '7' } }],
    [
      call('tokenMethodApprove', erc20('approve', maxUint256)),
      'approveSpendingCap',
      { token: { isUnlimitedApproval: true } },
    ],
    [call('tokenMethodApprove', erc20('approve', 0n)), 'revokeSpendingCap', { to: FRIEND }],
    [
      call('contractInteraction', `0x2e1a7d4d${hashOf(7).slice(2)}`, WETH),
      'unwrap',
      { sourceToken: { symbol: 'WETH', amount: '7' }, destinationToken: { symbol: 'ETH', direction: 'in' } },
    ],
    [call('contractInteraction', '0x12345678'), 'contractInteraction', { fees: [{ type: 'base', amount: '30' }] }],
  ])('is read from its data: %#', (transaction, type, data) => {
    expect(read([transaction])).toMatchObject([{ type, data }]);
  });

  it.each([
    ['stake', 'out', ME, FRIEND],
    ['unstake', 'in', FRIEND, ME],
  ] as const)(
    'that its own page has noted as "%s" is no payment, whatever the service says',
    (step, direction, from, to) => {
      const transferInformation = { amount: '7', contractAddress: TOKEN, decimals: 6, symbol: 'TOK', step };
      const mine = { ...call('contractInteraction', '0x12345678', FRIEND), transferInformation };
      const told = reported(1, { from: ME, to: FRIEND, value: '0', valueTransfers: [tokens(from, to, '7')] });
      const token = { direction, amount: '7', symbol: 'TOK', assetId: TOKEN_ID };
      expect([...read([mine]), ...read([mine], [told])]).toMatchObject(Array(2).fill({ type: step, data: { token } }));
    },
  );

  it('that unstakes is shown as coming from the pool, to be claimed later', () => {
    const unstake = { ...call('stakingUnstake', '0x8ceab9aa', FRIEND), transferInformation: { amount: '7' } };
    setStakingContracts({ '0x1': FRIEND });
    const told = reported(1, { from: ME, to: FRIEND, value: '0', methodId: '0x8ceab9aa', valueTransfers: [] });
    const data = { from: FRIEND, to: ME, token: { symbol: 'ETH', amount: '7', isAwaited: true } };
    expect([...read([unstake]), ...read([unstake], [told])]).toMatchObject(Array(2).fill({ type: 'unstake', data }));
    expect(read([], [told])).toMatchObject([{ type: 'unstake', data: { from: FRIEND, to: ME } }]);
  });

  const log = (to: Hex, amount: bigint) => ({
    address: TOKEN,
    topics: [TRANSFER, pad(ME), pad(to)],
    data: toHex(amount),
  });
  const loss = (difference: Hex) => [{ address: TOKEN, isDecrease: true, difference }];
  it.each([
    ['keeps a tenth', [log(FRIEND, 90n), log(TOKEN, 10n)], undefined, 'success', '100'],
    ['keeps a tenth without a log', [log(FRIEND, 90n)], loss('0x64'), 'success', '100'],
    ['logs nothing', [], loss('0x64'), 'success', '100'],
    ['answers that it has not paid', [], [], 'failed', '100'],
    ['logs nothing and was not tried', [], undefined, 'success', '100'],
  ])('names the sent amount of a token that %s', (_case, logs, tokenBalanceChanges, status, amount) => {
    const payment = {
      ...call('tokenMethodTransfer', erc20('transfer', 100n)),
      txReceipt: { ...MINED.txReceipt, logs },
      ...(tokenBalanceChanges && { simulationData: { tokenBalanceChanges } }),
    } as unknown as TransactionMeta;
    const valueTransfers = logs.map(({ data }, index) => tokens(ME, index ? TOKEN : FRIEND, String(BigInt(data))));
    const api = [reported(1, { from: ME, to: TOKEN, value: '0', methodId: '0xa9059cbb', valueTransfers })];
    for (const items of [read([payment]), read([payment], api)]) {
      expect(items).toMatchObject([{ type: 'send', status, data: { token: { amount } } }]);
    }
  });

  it('leaves a fee in the same token out of the amount', () => {
    const fee = { tokenAddress: TOKEN, amount: '0x10', decimals: 6, symbol: 'TOK', recipient: RELAY };
    const payment = {
      ...call('tokenMethodTransfer', erc20('transfer', 100n)),
      txReceipt: { ...MINED.txReceipt, logs: [log(FRIEND, 100n), log(RELAY, 16n)] },
      selectedGasFeeToken: TOKEN,
      gasFeeTokens: [fee],
    } as unknown as TransactionMeta;
    const valueTransfers = [tokens(ME, FRIEND, '100'), tokens(ME, RELAY, '16')];
    for (const items of [read([payment]), read([payment], [reported(1, { from: RELAY, to: RELAY, valueTransfers })])]) {
      expect(items).toMatchObject([{ type: 'send', data: { token: { amount: '100' }, fees: [{ amount: '16' }] } }]);
    }
  });

  it('is listed once while only the accounts service knows the hash that a relay has given it', () => {
    const delegation = { hash: hashOf(7), fromBlock: '0x10', expiresAt: 0, isUpgrade: false } as const;
    const payment = record(1, { hash: undefined, txParams: { nonce: undefined }, status: 'approved' });
    const relayed = { ...payment, relay: { by: 'delegation', time: 1, delegation } } as TransactionMeta;
    const ofRelay = { from: RELAY, to: RELAY, methodId: '0xcef6d209' } as const;
    const mine = reported(4, { ...ofRelay, blockNumber: 17, valueTransfers: [coins(ME, FRIEND, '5')] });
    const earlier = { ...mine, hash: hashOf(3), blockNumber: 16 };
    const friends = { ...mine, hash: hashOf(2), valueTransfers: [coins(FRIEND, ME, '5')] };
    const hashesOf = (records: TransactionMeta[]) => read(records, [mine, earlier, friends]).map(({ hash }) => hash);
    expect(hashesOf([relayed])).toEqual([undefined, earlier.hash, friends.hash]);
    expect(hashesOf([{ ...relayed, hash: mine.hash }])).toEqual([mine.hash, earlier.hash, friends.hash]);
  });

  it('has no second row for the transaction that pays its fee', () => {
    const records = [record(1, MINED), record(2, { ...MINED, type: 'gasPayment', txParams: { to: RELAY } })];
    const api = [reported(2, { from: ME, to: RELAY }), reported(1, { from: ME, to: FRIEND })];
    expect(read(records, api).map(({ hash }) => hash)).toEqual([hashOf(1)]);
  });

  it('shows the fee that was really paid', () => {
    const feesOf = (changes: Changes, api?: AccountTransaction[]) =>
      read([record(1, { ...MINED, ...changes })], api)[0]?.data.fees;
    const gasFeeTokens = [
      { tokenAddress: TOKEN, amount: '0x10', decimals: 6, symbol: 'TOK' } as Partial<GasFeeToken> as GasFeeToken,
    ];
    const mine = [reported(1, { from: ME, to: FRIEND })];
    const onRollup = { txReceipt: { ...MINED.txReceipt, l1Fee: '0x64' } } as const;
    expect([feesOf(onRollup), feesOf(onRollup, mine)]).toMatchObject([[{ amount: '130' }], [{ amount: '130' }]]);
    expect(feesOf({ isGasFeeSponsored: true }, mine)).toEqual([{ type: 'gas-fee-sponsored' }]);
    // A relay's transaction has no fee of the account.
    expect(
      feesOf({ isGasFeeSponsored: true }, [
        reported(1, { from: RELAY, to: RELAY, valueTransfers: [coins(ME, FRIEND, '5')] }),
      ]),
    ).toEqual([{ type: 'gas-fee-sponsored' }]);
    expect(feesOf({ selectedGasFeeToken: TOKEN, gasFeeTokens }, mine)).toMatchObject([
      { type: 'gasToken', amount: '16' },
    ]);
    expect(feesOf({ status: 'failed', txReceipt: undefined, isGasFeeSponsored: true })).toBeUndefined();
  });
});

describe('a transaction that the accounts service reports', () => {
  const nft = { from: FRIEND, to: ME, name: 'Cats', transferType: 'erc721' };
  const coins = { from: ME, to: FRIEND, amount: '5', transferType: 'normal' };

  it.each([
    [reported(1), 'receive', { from: FRIEND, token: { direction: 'in', assetId: ETH_ID, decimals: 18 } }],
    [reported(1, { from: ME, to: TOKEN, valueTransfers: [tokens(ME, FRIEND, '7')] }), 'send', { to: FRIEND }],
    [
      reported(1, { from: ME, valueTransfers: [coins, { ...coins, from: FRIEND, to: ME }, tokens(FRIEND, ME, '7')] }),
      'swap',
      { sourceToken: { symbol: 'ETH' }, destinationToken: { symbol: 'TOK' } },
    ],
    [
      reported(1, { from: ME, valueTransfers: [coins, nft] }),
      'nftBuy',
      { token: { symbol: 'Cats' }, paymentToken: { amount: '5' } },
    ],
    [
      reported(1, { from: ME, to: TOKEN, methodId: '0x095ea7b3', value: '0', valueTransfers: [] }),
      'approveSpendingCap',
      { token: { symbol: 'TOK' } },
    ],
    [
      reported(1, { from: ME, to: TOKEN, methodId: '0xd73dd623', value: '0', valueTransfers: [] }),
      'increaseSpendingCap',
      {},
    ],
    [
      reported(1, { from: ME, to: TOKEN, methodId: '0x095ea7b3', valueTransfers: [] }),
      'contractInteraction',
      { token: { symbol: 'ETH' } },
    ],
  ])('is described from the account’s view: %#', (transaction, type, data) => {
    expect(read([], [transaction])).toMatchObject([{ type, data }]);
  });

  it.each<[string, Partial<AccountTransaction>, string]>([
    ['an empty payment to oneself', { to: ME, value: '0', valueTransfers: [] }, 'cancelled'],
    ['a payment to oneself', { to: ME }, 'success'],
    ['an empty payment to another account', { to: FRIEND, value: '0', valueTransfers: [] }, 'success'],
    ['a call of the own smart account', { to: ME, value: '0', methodId: '0xe9ae5c53', valueTransfers: [] }, 'success'],
    // This changes the account's code, which the service does not report.
    ['a switch to a smart account', { to: ME, value: '0', gasUsed: '36800', valueTransfers: [] }, 'success'],
    ['a failed empty payment to oneself', { to: ME, value: '0', isError: true, valueTransfers: [] }, 'failed'],
  ])('is a cancellation of another phone only if it did nothing: %s', (_case, changes, status) => {
    expect(read([], [reported(1, { from: ME, ...changes })])).toMatchObject([{ status }]);
  });

  it('names the fee of a relay apart from the amount', () => {
    const valueTransfers = [tokens(ME, FRIEND, '100'), tokens(ME, RELAY, '16')];
    const relayed = reported(1, { from: RELAY, to: TOKEN, methodId: '0xcef6d209', value: '0', valueTransfers });
    expect(read([], [relayed])).toMatchObject([
      { type: 'send', data: { to: FRIEND, token: { amount: '100' }, fees: [{ type: 'gasToken', amount: '16' }] } },
    ]);
    // Without a fee, the last payment is one of several.
    const sponsored = { ...relayed, chainId: 'eip155:143' } as const;
    expect(read([], [sponsored])[0]?.data).toMatchObject({ token: { amount: '116' } });
    expect(read([], [sponsored])[0]?.data).not.toHaveProperty('fees');
  });

  const batchOf = (...valueTransfers: ValueTransfer[]) =>
    reported(1, { from: ME, to: ME, methodId: '0xe9ae5c53', value: '0', valueTransfers });
  const ownBatch = record(1, { ...MINED, type: 'batch', txParams: { to: ME, value: '0x0', data: '0xe9ae5c53' } });

  it.each([
    { phone: 'another', records: [] },
    { phone: 'this', records: [ownBatch] },
  ])('names no recipient for a batch that $phone phone has paid several with', ({ records }) => {
    const [batch] = read(records, [batchOf(tokens(ME, FRIEND, '100'), tokens(ME, RELAY, '16'))]);
    expect(batch).toMatchObject({ type: 'send', data: { token: { amount: '116' } } });
    expect(getActivityFromTo(batch!)).toEqual({ from: ME, to: '' });
  });

  it.each([
    { whom: 'one account, which is named', to: FRIEND, named: FRIEND },
    { whom: 'two accounts', to: RELAY, named: '' },
  ])('names each token that a batch has sent to $whom', ({ to, named }) => {
    const [batch] = read([ownBatch], [batchOf({ ...coins, to: FRIEND }, tokens(ME, to, '1000'))]);
    const soldTokens = [
      { symbol: 'ETH', amount: '5' },
      { symbol: 'TOK', amount: '1000' },
    ];
    expect(batch).toMatchObject({ type: 'send', data: { soldTokens } });
    expect(batch?.data).not.toHaveProperty('token');
    expect(getActivityFromTo(batch!).to).toBe(named);
    expect(activityMatchesAssetId(batch!, TOKEN_ID)).toBe(true);
  });

  it('adds up the sale of several tokens at once, less the fee that is taken from what they bring', () => {
    const other = { ...tokens(ME, FRIEND, '9'), contractAddress: FRIEND, symbol: 'OTHER' };
    const parts = [4, 3].map((amount) => ({ ...coins, from: FRIEND, to: ME, amount: `${amount}` }));
    const fee = { ...coins, amount: '1' };
    const valueTransfers = [tokens(ME, FRIEND, '7'), parts[0]!, other, parts[1]!, fee];
    const [item] = read([], [reported(1, { from: ME, valueTransfers })]);
    expect(item).toMatchObject({
      type: 'swap',
      data: {
        soldTokens: [
          { symbol: 'TOK', amount: '7' },
          { symbol: 'OTHER', amount: '9' },
        ],
        destinationToken: { symbol: 'ETH', amount: '6' },
      },
    });
    expect(item?.data.sourceToken).toBeUndefined();
  });

  it('names no coins as sold when a swap sent none of them', () => {
    const [sold, none] = [tokens(ME, FRIEND, '7'), { ...coins, amount: '0' }];
    const bought = { ...tokens(FRIEND, ME, '5'), contractAddress: FRIEND };
    const api = [
      [sold, none, bought],
      [none, sold, bought],
    ].map((valueTransfers, index) => reported(index + 1, { from: ME, valueTransfers }));
    const item = { type: 'swap', data: { sourceToken: { symbol: 'TOK', amount: '7' } } };
    expect(read([], api)).toMatchObject([item, item]);
  });

  const pool: Hex = `0x${'5a'.repeat(20)}`;
  const toPool = { ...coins, to: pool };
  const fromPool = { ...coins, from: pool, to: ME, transferType: 'internal' };
  it.each([
    { does: 'stakes', to: pool, methodId: '0xf9609f08', valueTransfers: [toPool], told: 'stake out 5' },
    { does: 'unstakes', to: pool, methodId: '0x8ceab9aa', valueTransfers: [], told: 'unstake' },
    { does: 'claims', to: pool, methodId: '0x8697d2c2', valueTransfers: [fromPool], told: 'stakingClaim in 5' },
    { does: 'calls', to: FRIEND, methodId: '0xf9609f08', valueTransfers: [coins], told: 'contractInteraction out 5' },
    {
      does: 'pays a contract in tokens',
      to: FRIEND,
      methodId: '0xa694fc3a',
      valueTransfers: [tokens(ME, FRIEND, '7')],
      told: 'contractInteraction out 7',
    },
    {
      does: 'sends tokens to their own contract',
      to: TOKEN,
      methodId: '0xa9059cbb',
      valueTransfers: [tokens(ME, TOKEN, '7')],
      told: 'send out 7',
    },
    { does: 'fails to lend', to: FRIEND, methodId: '0x617ba037', valueTransfers: [], told: 'lendingDeposit' },
  ])('is recognised by its method: one that $does', ({ to, methodId, valueTransfers, told }) => {
    setStakingContracts({ '0x1': pool });
    const [item] = read([], [reported(1, { from: ME, to, methodId: methodId as Hex, value: '0', valueTransfers })]);
    const { direction, amount } = item?.data.token ?? {};
    expect([item?.type, direction, amount].filter(Boolean).join(' ')).toBe(told);
    if (direction === 'in') expect(item?.data.from).toBe(pool);
  });

  it.each([
    { methodId: '0x617ba037', data: { sourceToken: { symbol: 'TOK', amount: '30' } } },
    { methodId: '0x69328dec', data: { destinationToken: { symbol: 'TOK', amount: '30' } } },
  ] as const)('names what is lent or comes back, and not the receipt for it: $methodId', ({ methodId, data }) => {
    const [giver, taker] = methodId === '0x617ba037' ? ([ME, FRIEND] as const) : ([FRIEND, ME] as const);
    const receipt = { ...tokens(taker, giver, '29'), symbol: 'aTOK', contractAddress: pool };
    const valueTransfers = [tokens(giver, taker, '30'), receipt];
    const [item] = read([], [reported(1, { from: ME, to: FRIEND, methodId, value: '0', valueTransfers })]);
    expect(item?.data).toMatchObject(data);
    expect(JSON.stringify(item?.data)).not.toContain('aTOK');
  });

  it('is marked as a refund once it is known to return the money of a failed payment', () => {
    const reader = createReader();
    const local = new TransactionGroupIndex();
    const api = [reported(2, { from: FRIEND, to: ME, methodId: undefined })];
    const readRefund = () =>
      reader.read({ local, api }, { limit: 9 }).items.find(({ type }) => type === 'receive')?.data;
    local.update([record(1)]);
    expect(readRefund()).not.toHaveProperty('isRefund');
    const settled = { end: 'refund', time: 1, hash: hashOf(2).toUpperCase().replace('0X', '0x') } as const;
    local.update([record(1, { status: 'failed', nembraPay: { settled } })]);
    expect(readRefund()).toMatchObject({ isRefund: true, token: { amount: '5' } });
  });

  it('has no fee if another account paid it, and is left out if a stranger moved nothing', () => {
    expect(read([], [reported(1)])[0]?.data).not.toHaveProperty('fees');
    expect(
      read([], [reported(2, { valueTransfers: [tokens(ME, FRIEND, '0')] }), reported(1, { isError: true })]),
    ).toEqual([]);
  });

  const unlisted = { ...tokens(ME, FRIEND, '7'), contractAddress: FRIEND };
  const dust = tokens(FRIEND, ME, '1');
  it.each([
    ['an unlisted token leaves', FRIEND, [unlisted], []],
    ['an unlisted collectible leaves', FRIEND, [{ ...nft, from: ME, to: FRIEND, contractAddress: FRIEND }], []],
    ['nothing leaves and dust comes', FRIEND, [tokens(ME, FRIEND, '0'), dust], ['receive 1']],
    ['a spender takes a listed token', FRIEND, [unlisted, tokens(ME, FRIEND, '9')], ['send 9']],
    ['a spender takes a well-known token', FRIEND, [{ ...unlisted, contractAddress: WETH }], ['send 7']],
    ['a relay sends coins', FRIEND, [coins], ['send 5']],
    ['an order is filled', FRIEND, [unlisted, dust], ['swap 1']],
    ['the account sends an unlisted token', ME, [unlisted], ['send 7']],
  ])('counts as a payment only if a token contract cannot have forged it: %s', (_case, from, valueTransfers, told) => {
    const items = read([], [reported(1, { from, to: TOKEN, valueTransfers })]);
    expect(items.map(({ type, data }) => `${type} ${(data.token ?? data.destinationToken)?.amount}`)).toEqual(told);
  });

  it('is one item with the record of the same transaction', () => {
    const cancelled = [record(1, { status: 'dropped' }), cancelOfFirst(2, MINED)];
    const toMyself = reported(2, { from: ME, to: ME, value: '0', valueTransfers: [] });
    expect(read(cancelled, [toMyself])).toMatchObject([{ status: 'cancelled' }]);
    expect(read([record(1), cancelOfFirst(2)], [toMyself])).toMatchObject([{ status: 'pending' }]);
    // "Unblock" sends the same, and cancels nothing.
    const filler = record(2, { ...MINED, txParams: { to: ME, value: '0x0' } });
    expect(read([filler], [toMyself])).toMatchObject([{ type: 'send', status: 'success' }]);
    // The wallet marked it as failed, but it was mined.
    expect(read([record(1, { status: 'failed' })], [reported(1, { from: ME, to: FRIEND })])).toMatchObject([
      { status: 'success' },
    ]);
    const swap = reported(1, { from: ME, to: FRIEND });
    swap.valueTransfers.push(tokens(FRIEND, ME, '9'));
    expect(read([record(1, { status: 'failed' })], [swap])).toMatchObject([{ type: 'swap', status: 'success' }]);
  });

  it('is not needed for a payment between two accounts of the wallet', () => {
    const records = [record(1, MINED), record(2), record(3, { ...MINED, txParams: { to: TOKEN } })];
    expect(read(records, [], FRIEND)).toMatchObject([{ type: 'receive', data: { token: { direction: 'in' } } }]);
  });
});

describe('a trade made here', () => {
  const asset = (chainId: number, symbol: string) => ({
    assetId: `eip155:${chainId}/erc20:${TOKEN}`,
    address: TOKEN,
    chainId,
    decimals: 6,
    name: symbol,
    symbol,
  });
  const trade = (destChainId: number, status: string, changes: object = {}) =>
    ({
      account: ME,
      actionId: 'action',
      txMetaId: 'id-1',
      status: { status, srcChain: { chainId: 1 }, ...changes },
      quote: {
        srcChainId: 1,
        destChainId,
        srcAsset: asset(1, 'USDC'),
        destAsset: asset(destChainId, 'USDT'),
        srcTokenAmount: '990',
        destTokenAmount: '980',
        minDestTokenAmount: '970',
        feeData: { nembrabridge: { amount: '10', asset: asset(1, 'USDC') } },
      },
    }) as unknown as TradeHistory[string];
  const tell = (history: TradeHistory, records: TransactionMeta[], api: AccountTransaction[] = [], limit = 50) => {
    const sources = { local: new TransactionGroupIndex().update(records), api, trades: history };
    return createReader().read(sources, { limit }).items;
  };
  const sent = (changes: Changes) => record(1, { ...changes, txParams: { to: TOKEN, data: '0x12345678' } });
  const failed = { status: 'failed' } as const;
  const own = reported(1, { from: ME, to: TOKEN });

  it.each([
    ['a bridge whose transaction is in a block', sent(MINED), trade(10, 'PENDING'), 'bridge pending 980'],
    [
      'a bridge that has arrived',
      sent(MINED),
      trade(10, 'COMPLETE', { destChain: { amount: '977' } }),
      'bridge success 977',
    ],
    ['a bridge that was refunded', sent(MINED), trade(10, 'FAILED'), 'bridge failed 980'],
    ['a bridge that never left', sent(failed), trade(10, 'PENDING'), 'bridge failed 980'],
    ['a swap', sent(MINED), trade(1, 'COMPLETE', { destChain: { amount: '985' } }), 'swap success 985'],
    ['a swap that waits', sent({}), trade(1, 'PENDING'), 'swap pending 980'],
  ])('is described correctly with and without the accounts service: %s', (_case, made, item, told) => {
    // The accounts service reports a bridge as a successful payment.
    for (const api of [[], made.status === 'failed' ? [] : [own]]) {
      const [first, ...others] = tell({ 'id-1': item }, [made], api);
      expect(`${first?.type} ${first?.status} ${first?.data.destinationToken?.amount}`).toBe(told);
      // The amount includes our fee.
      expect(first?.data.sourceToken).toMatchObject({ amount: '1000', symbol: 'USDC', direction: 'out' });
      expect(others).toEqual([]);
    }
  });

  it('stays visible while it is pending, and is the same object while nothing changes', () => {
    const newer = Array.from({ length: 9 }, (_, index) => record(index + 2, MINED));
    const history = { 'id-1': trade(10, 'PENDING') };
    const items = tell(history, [sent(MINED), ...newer], [], 3);
    expect(items.map(({ type }) => type)).toEqual(['bridge', 'send', 'send', 'send']);
    const sources = { local: new TransactionGroupIndex().update([sent(MINED)]), api: [], trades: history };
    const reader = createReader();
    const [first] = reader.read(sources, { limit: 1 }).items;
    expect(reader.read({ ...sources, trades: { ...history } }, { limit: 1 }).items[0]).toBe(first);
    expect(reader.find(sources, 'id-1')).toBe(first);
  });

  it('is one item, also if the money arrived in a separate transaction', () => {
    const arrival = reported(7, { chainId: 'eip155:10' });
    const arrived = { destChain: { chainId: 10, txHash: arrival.hash, amount: '980' } };
    expect(tell({ 'id-1': trade(10, 'COMPLETE', arrived) }, [sent(MINED)], [arrival])).toMatchObject([
      { type: 'bridge' },
    ]);
    expect(tell({ 'id-1': trade(10, 'COMPLETE') }, [sent(MINED)], [arrival])).toHaveLength(2);
  });

  it('is one item if it starts on a non-EVM chain', () => {
    const signature = '5VERv8NMvzbJMEkV8xnrLkEaWRtSz9CosKDYjCJjBRnb';
    const arrival = reported(7, { chainId: 'eip155:10' });
    const left: ActivityItem = {
      type: 'send',
      chainId: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp',
      status: 'success',
      timestamp: 3,
      hash: signature,
      data: { from: 'So1anaAccount' },
    };
    const status = { srcChain: { txHash: signature }, destChain: { txHash: arrival.hash, amount: '980' } };
    const trades = { a: { ...trade(10, 'COMPLETE', status), txMetaId: signature, account: 'So1anaAccount' } };
    const sources = { local: new TransactionGroupIndex(), api: [arrival], others: [{ items: [left] }], trades };
    const reader = createReader();
    expect(reader.read(sources, { limit: 9 }).items).toMatchObject([
      { type: 'bridge', status: 'success', data: { destinationToken: { amount: '980' } } },
    ]);
    expect(reader.find(sources, signature)).toMatchObject({ type: 'bridge' });
    expect(reader.read(sources, { limit: 9, matches: ({ type }) => type === 'send' }).items).toEqual([]);
  });

  it('adds up the proceeds of several sales in one transaction', () => {
    const proceedsFee = {
      amount: '6',
      asset: { assetId: 'eip155:1/erc20:0x01', decimals: 6, symbol: 'USDC' },
    } as const;
    const [item] = tell({ a: { ...trade(1, 'COMPLETE'), proceedsFee }, b: trade(1, 'COMPLETE') }, [sent(MINED)]);
    expect(item?.data.fees).toEqual([{ type: 'gasToken', amount: '6', ...proceedsFee.asset }]);
    const sold = { direction: 'out', amount: '1000' };
    expect(item).toMatchObject({
      type: 'swap',
      data: { destinationToken: { amount: '1960' }, soldTokens: [sold, sold] },
    });
    expect(item?.data).not.toHaveProperty('sourceToken');
    // The accounts service reports only one of them.
    const one = reported(1, {
      from: ME,
      to: TOKEN,
      valueTransfers: [tokens(ME, TOKEN, '7'), tokens(TOKEN, ME, '980')],
    });
    const [told] = tell({ a: trade(1, 'COMPLETE'), b: trade(1, 'COMPLETE') }, [sent(MINED)], [one]);
    expect(told?.data.destinationToken?.amount).toBe('1960');
  });
});

describe('a long history', () => {
  const range = (from: number, to: number) =>
    Array.from({ length: from - to + 1 }, (_, index) => reported(from - index));
  const timesOf = (list: readonly { timestamp: number }[]) => list.map(({ timestamp }) => timestamp);

  it('keeps its item objects when one is added, and lists pending ones first however old', () => {
    const reader = createReader();
    const local = new TransactionGroupIndex();
    const records = [record(1), ...Array.from({ length: 100 }, (_, index) => record(index + 2, MINED))];
    const before = reader.read({ local: local.update(records), api: [] }, { limit: 3 }).items;
    const after = reader.read({ local: local.update([...records, record(200, MINED)]), api: [] }, { limit: 3 }).items;
    expect(timesOf(after)).toEqual([1, 200, 101, 100]);
    expect(after[2]).toBe(before[1]);
  });

  it('hides own records that are older than the loaded pages', () => {
    const sources = { local: new TransactionGroupIndex().update([record(1, MINED)]), api: range(9, 8) };
    expect(timesOf(createReader().read({ ...sources, hasOlder: true }, { limit: 9 }).items)).toEqual([9, 8]);
    expect(timesOf(createReader().read(sources, { limit: 9 }).items)).toEqual([9, 8, 1]);
  });

  it.each([
    { clock: 'days behind', offByMs: -3 * 86_400_000 },
    { clock: 'twenty minutes fast', offByMs: 20 * 60_000 },
  ])('sorts a confirmed payment by its block time, although the phone’s clock was $clock', ({ offByMs }) => {
    const minute = 60_000;
    const payment = reported(1, { from: ME, to: FRIEND, timestamp: 9000 * minute });
    const api = [reported(2, { timestamp: 9001 * minute }), payment, reported(3, { timestamp: 8999 * minute })];
    const local = new TransactionGroupIndex().update([record(1, { ...MINED, time: 9000 * minute + offByMs })]);
    const { items } = createReader().read({ local, api, hasOlder: true }, { limit: 9 });
    expect(timesOf(items)).toEqual([9001 * minute, 9000 * minute, 8999 * minute]);
  });

  it('joins pages without duplicates or gaps', () => {
    const known = withOlderPage({ transactions: range(9, 7), cursor: 'a' }, { transactions: range(7, 5), cursor: 'b' });
    expect(withNewestPage(known, { transactions: range(9, 7), cursor: 'a' })).toBe(known);
    const grown = withNewestPage(known, { transactions: range(10, 8), cursor: 'c' });
    expect([timesOf(grown.transactions), grown.cursor]).toEqual([[10, 9, 8, 7, 6, 5], 'b']);
    expect(grown.transactions[1]).toBe(known.transactions[0]);
    const far = withNewestPage(known, { transactions: range(20, 18), cursor: 'd' });
    expect([timesOf(far.transactions), far.cursor]).toEqual([[20, 19, 18], 'd']);
  });
});

it('groups items by local day below the pending ones', () => {
  const midnight = new Date(2025, 2, 5).getTime();
  const api = [midnight + 1, midnight, midnight - 1].map((timestamp, index) => reported(index + 2, { timestamp }));
  expect(groupActivityListItems(read([record(1)], api)).map(getGroupedActivityListItemKey)).toEqual([
    'pending-header',
    'local-transaction-eip155:1-id-1',
    `date-header-${midnight}`,
    `api-evm-transaction-eip155:1-${hashOf(2)}`,
    `api-evm-transaction-eip155:1-${hashOf(3)}`,
    `date-header-${new Date(2025, 2, 4).getTime()}`,
    `api-evm-transaction-eip155:1-${hashOf(4)}`,
  ]);
});

it('finds the items of one asset', () => {
  const items = read(
    [],
    [reported(3, { chainId: 'eip155:10' }), reported(2, { valueTransfers: [tokens(FRIEND, ME, '7')] }), reported(1)],
  );
  const timesOf = (assetId: string) =>
    items.filter((item) => activityMatchesAssetId(item, assetId)).map(({ timestamp }) => timestamp);
  expect([timesOf(ETH_ID), timesOf(TOKEN_ID.replace('abcd', 'ABCD'))]).toEqual([[1], [2]]);
});

it('values tokens by their contract, never by their symbol', () => {
  const rates = { conversionRate: 2000, marketData: { [TOKEN]: { price: 0.001 } } };
  const token = { amount: '0x2dc6c0', decimals: 6, assetId: TOKEN_ID };
  expect(tokenToFiatNumber(token, rates)).toBe(6);
  expect(feeToFiatNumber({ ...token, type: 'gasToken' }, rates)).toBe(6);
  expect(feeToFiatNumber({ type: 'base', amount: '5', decimals: 1, assetId: ETH_ID }, rates)).toBe(1000);
  expect(feeToFiatNumber({ type: 'base', amount: '5', decimals: 0, symbol: 'energy' }, rates)).toBeUndefined();
  expect(tokenToFiatNumber({ ...token, symbol: 'ETH', assetId: `eip155:1/erc20:${FRIEND}` }, rates)).toBeUndefined();
  expect(tokenToFiatNumber({ ...token, isUnlimitedApproval: true }, rates)).toBeUndefined();
  expect(tokenToFiatNumber({ ...token, decimals: undefined }, rates)).toBeUndefined();
});

it.each([
  { status: 'success', stem: 'activity_send_success' },
  { status: '', stem: 'activity_fallback' },
])('keeps the texts of a payment with the status "$status" under $stem', ({ status, stem }) => {
  expect(getLabelKeys({ type: 'send', status })).toEqual({
    title: { key: `${stem}_title` },
    description: { key: `${stem}_description` },
  });
});

describe('a source of ready items', () => {
  const order = (timestamp: number, changes: Partial<ActivityItem> = {}): ActivityItem => ({
    id: `order-${timestamp}`,
    type: 'swap',
    chainId: 'eip155:1',
    status: 'success',
    timestamp,
    data: {},
    ...changes,
  });
  const local = new TransactionGroupIndex().update([record(10, MINED), record(30, MINED)]);
  const timesOf = ({ items }: { items: ActivityItem[] }) => items.map(({ timestamp }) => timestamp);

  it('replaces other items of the same transaction, under every filter and in the details', () => {
    const paid = order(31, { hash: hashOf(30).replace('e', 'E') });
    const sources = { local, api: [reported(30, { from: ME, to: FRIEND })], others: [{ items: [paid, order(20)] }] };
    const reader = createReader();
    expect(timesOf(reader.read(sources, { limit: 50 }))).toEqual([31, 20, 10]);
    expect(timesOf(reader.read(sources, { limit: 50, matches: ({ type }) => type === 'send' }))).toEqual([10]);
    for (const identifier of ['id-30', hashOf(30), 'order-31']) expect(reader.find(sources, identifier)).toBe(paid);
  });

  it('hides items older than its loaded pages, but never pending ones', () => {
    const items = [order(40), order(25), order(20, { status: 'pending' })];
    const sources = { local, api: [], others: [{ items, hasOlder: true }] };
    expect(timesOf(createReader().read(sources, { limit: 50 }))).toEqual([20, 40, 30, 25]);
    expect(timesOf(createReader().read(sources, { limit: 1 }))).toEqual([20, 40]);
    const matches = ({ type }: ActivityItem) => type === 'send';
    expect(timesOf(createReader().read(sources, { limit: 50, matches }))).toEqual([30, 10]);
    const withGap = { ...sources, others: [{ items, hasOlder: true, completeSince: 28 }] };
    expect(timesOf(createReader().read(withGap, { limit: 50 }))).toEqual([20, 40, 30]);
  });

  it('lists the items below a gap on request, but is not full before the gap is closed', () => {
    const sources = { local, api: [], others: [{ items: [order(40), order(25)], hasOlder: true }] };
    const result = createReader().read(sources, { limit: 4, showsGaps: true });
    expect(timesOf(result)).toEqual([40, 30, 25, 10]);
    expect(result.isFull).toBe(false);
  });
});
