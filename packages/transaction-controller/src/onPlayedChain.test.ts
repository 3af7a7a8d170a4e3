import type { NetworkClient } from '@nembra/network-controller';
import { type Hex, isSameHex } from '@nembra/primitives';
import { parseTransaction } from 'viem';
import { privateKeyToAccount } from 'viem/accounts';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { NoLongerDueError } from './NoLongerDueError';
import { PlayedChain } from './PlayedChain';
import { TransactionController } from './TransactionController';
import { playNeighbours, SENDER, toWeiHex } from './testSetUp';
import type { AddTransactionOptions, TransactionControllerState } from './types';

const account = privateKeyToAccount('0xac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80');
const shop: Hex = `0x${'51'.repeat(20)}`;
const friend: Hex = `0x${'f1'.repeat(20)}`;

// Signing runs in real time, outside of the fake timers, and ends between two turns of the real event loop.
const nextTurn = setImmediate;
beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2025, 5, 10, 12), toFake: ['setTimeout', 'clearTimeout', 'Date', 'performance'] });
});
afterEach(() => {
  for (const stop of stops.splice(0)) stop();
  vi.useRealTimers();
});
const stops: (() => void)[] = [];

async function pass(seconds: number): Promise<void> {
  for (let second = 0; second < seconds; second++) {
    await vi.advanceTimersByTimeAsync(1_000);
    for (let turn = 0; turn < 6; turn++) await new Promise((resolve) => nextTurn(resolve));
  }
}

type Asked = { data?: Hex; nonce?: Hex } & Pick<AddTransactionOptions, 'lookAgain'>;

/** A wallet with the one account. Several phones can share its recovery phrase. */
function startPhone(chain: PlayedChain, state?: TransactionControllerState) {
  const { root, messenger } = playNeighbours({ gasFeeData: new Error('The service is down') });
  const listeners = new Set<(block: unknown) => void>();
  const blockTracker = {
    on: (_event: string, listener: () => void) => listeners.add(listener),
    removeListener: (_event: string, listener: () => void) => listeners.delete(listener),
    getLatestBlock: () => chain.request({ method: 'eth_blockNumber' }),
  };
  const client = { configuration: { chainId: '0x1', type: 'nodara' }, provider: chain, blockTracker };
  root.answer({
    'NetworkController:getNetworkClientById': () => client as unknown as NetworkClient,
    'NetworkController:getState': () => ({ networkConfigurationsByChainId: {} }) as never,
    'KeyringController:signTransaction': (async (transaction: never) =>
      parseTransaction(await account.signTransaction(transaction))) as never,
  });
  const controller = new TransactionController({ messenger, state });
  stops.push(() => controller.destroy());
  const recordsOf = (to: Hex) => controller.state.transactions.filter(({ txParams }) => isSameHex(txParams.to, to));
  return {
    controller,
    /** The node falls silent, and the user makes another one the default of the chain. */
    changeNode(): void {
      const silent = { ...client, provider: { request: () => Promise.reject(new Error('No answer')) } };
      const chosen = { ...client, blockTracker: { ...blockTracker } };
      root.answer({
        'NetworkController:findNetworkClientIdByChainId': () => 'chosen',
        'NetworkController:getNetworkClientById': (id) =>
          (id === 'chosen' ? chosen : silent) as unknown as NetworkClient,
      });
      root.publishAs('NetworkController:stateChange', {} as never, []);
    },
    hearOfBlock: () => {
      for (const listener of listeners) listener(undefined);
    },
    async pay(to: Hex, { gwei = 2, nonce }: { gwei?: number; nonce?: Hex } = {}): Promise<string> {
      const fees = { maxFeePerGas: toWeiHex(gwei), maxPriorityFeePerGas: toWeiHex(1) };
      const { result } = await controller.addTransaction(
        { from: SENDER, to, value: '0x1', gas: '0x5208', nonce, ...fees },
        { networkClientId: 'mainnet', requireApproval: false },
      );
      return result;
    },
    /** Asks for approval. The returned function approves. */
    async ask(to: Hex, { data, lookAgain, nonce }: Asked = {}): Promise<() => Promise<string>> {
      let confirm = () => {};
      const answer = new Promise<undefined>((resolve) => {
        confirm = () => resolve(undefined);
      });
      root.answer({ 'ApprovalController:addRequest': () => answer });
      const fees = { maxFeePerGas: toWeiHex(2), maxPriorityFeePerGas: toWeiHex(1) };
      const { result } = await controller.addTransaction(
        { from: SENDER, to, value: '0x1', data, nonce, ...fees },
        { networkClientId: 'mainnet', lookAgain },
      );
      return () => {
        confirm();
        return result;
      };
    },
    /** The latest payment that is still submitted. */
    findOpen: (to: Hex) => recordsOf(to).findLast(({ status }) => status === 'submitted'),
    isToldAsMade: (to: Hex) => recordsOf(to).some(({ status }) => status === 'confirmed'),
    isToldAsOpen: (to: Hex) => recordsOf(to).some(({ status }) => status === 'submitted'),
  };
}
type Phone = ReturnType<typeof startPhone>;

async function mine(chain: PlayedChain, phones: Phone[], blocks = 1): Promise<void> {
  for (let block = 0; block < blocks; block++) {
    chain.mine();
    for (const { hearOfBlock } of phones) hearOfBlock();
    await pass(12);
  }
}

it('leaves no nonce gap before the second of two quick payments when the node refuses the first', async () => {
  const chain = new PlayedChain();
  const phone = startPhone(chain);
  chain.answers.push('refused');
  const [first, second] = [phone.pay(shop), phone.pay(friend)];
  await Promise.all([expect(first).rejects.toThrow('insufficient funds'), pass(2)]);
  await second;
  await mine(chain, [phone], 2);
  expect([chain.paid(shop), chain.paid(friend)]).toMatchObject([[], [{ nonce: 0 }]]);
  expect(phone.isToldAsMade(friend)).toBe(true);
});

it('names the nonce that a payment waits for, and goes on when that one is used', async () => {
  const chain = new PlayedChain();
  const phone = startPhone(chain);
  await Promise.all([phone.pay(shop, { nonce: '0x1' }), pass(1)]);
  await mine(chain, [phone], 3);
  expect(phone.findOpen(shop)?.missingNonce).toBe('0x0');
  await Promise.all([phone.pay(friend), pass(1)]);
  await mine(chain, [phone], 2);
  expect([chain.paid(friend), chain.paid(shop)]).toMatchObject([[{ nonce: 0 }], [{ nonce: 1 }]]);
  expect(phone.isToldAsMade(shop)).toBe(true);
});

it('follows a payment through the node that the user has chosen since, and speeds it up there', async () => {
  const chain = new PlayedChain();
  const phone = startPhone(chain);
  await Promise.all([phone.pay(shop), pass(1)]);
  phone.changeNode();
  await Promise.all([phone.controller.speedUpTransaction(phone.findOpen(shop)!.id), pass(1)]);
  await mine(chain, [phone], 2);
  expect([chain.paid(shop).length, phone.isToldAsMade(shop), phone.isToldAsOpen(shop)]).toEqual([1, true, false]);
});

it('takes the nonce after the one that another phone with the account has used, though fees have risen', async () => {
  const chain = new PlayedChain();
  const phones = [startPhone(chain), startPhone(chain)];
  await Promise.all([phones[0]!.pay(shop), pass(1)]);
  await Promise.all([phones[1]!.pay(friend, { gwei: 9 }), pass(1)]);
  await mine(chain, phones, 2);
  expect([chain.paid(shop), chain.paid(friend)]).toMatchObject([[{ nonce: 0 }], [{ nonce: 1 }]]);
});

it('pays only once for what is due once, though another phone has paid for it a moment before', async () => {
  const chain = new PlayedChain();
  const phones = [startPhone(chain), startPhone(chain)];
  const isPaid = () => chain.paid(shop).length > 0;
  const lookAgain = async () => {
    if (isPaid()) throw new NoLongerDueError('paid');
  };
  const [first, second] = [await phones[0]!.ask(shop, { lookAgain }), await phones[1]!.ask(shop, { lookAgain })];
  await Promise.all([first(), pass(1)]);
  const refused = expect(second()).rejects.toMatchObject({ code: 'paid' });
  await pass(2);
  await mine(chain, phones, 2);
  await refused;
  expect(chain.paid(shop)).toHaveLength(1);
});

it('pays only once for what is due once, though another phone pays for it while this one looks', async () => {
  const chain = new PlayedChain();
  const phones = [startPhone(chain), startPhone(chain)];
  const first = await phones[0]!.ask(shop);
  const second = await phones[1]!.ask(shop, {
    lookAgain: async () => {
      if (chain.paid(shop).length > 0) throw new NoLongerDueError('paid');
      await first();
      chain.mine();
    },
  });
  await Promise.all([second(), pass(2)]);
  await mine(chain, phones, 2);
  expect(chain.paid(shop)).toHaveLength(1);
});

it('sends a payment with a nonce of its own whose check reads the next nonce', async () => {
  const chain = new PlayedChain();
  const phone = startPhone(chain);
  const lookAgain = async () => (await phone.controller.getNonceLock(SENDER, 'mainnet')).releaseLock();
  const confirm = await phone.ask(shop, { nonce: '0x0', lookAgain });
  void confirm();
  await pass(2);
  await mine(chain, [phone]);
  expect(chain.paid(shop)).toHaveLength(1);
});

it('ends a payment whose check never answers, and makes it when it is asked for again', async () => {
  const chain = new PlayedChain();
  const phone = startPhone(chain);
  const first = await phone.ask(shop, { lookAgain: () => new Promise(() => {}) });
  first().catch(() => {});
  await pass(25);
  expect(phone.controller.state.transactions).toMatchObject([{ status: 'failed' }]);
  const second = await phone.ask(shop);
  void second();
  await pass(2);
  await mine(chain, [phone]);
  expect(chain.paid(shop)).toHaveLength(1);
});

it('makes a payment as often as it was asked for, in a row and at once', async () => {
  const chain = new PlayedChain();
  const phone = startPhone(chain);
  for (const blocksBetween of [0, 0, 2]) {
    const confirm = await phone.ask(shop);
    await Promise.all([confirm(), pass(1)]);
    await mine(chain, [phone], blocksBetween);
  }
  const confirmations = [await phone.ask(shop), await phone.ask(shop)];
  await Promise.all([...confirmations.map((confirm) => confirm()), pass(3)]);
  await mine(chain, [phone], 2);
  expect(chain.paid(shop).map(({ nonce }) => nonce)).toEqual([0, 1, 2, 3, 4]);
});

it.each([
  { what: 'coins', data: undefined },
  { what: 'a token', data: '0xa9059cbb' },
] as const)('sends a payment of $what after one answer of the node', async ({ data }) => {
  const chain = new PlayedChain();
  const phone = startPhone(chain);
  const confirm = await phone.ask(shop, { data: data });
  chain.delayMs = 1_000;
  void confirm();
  // The node takes a second for its answer, and another one to receive the payment.
  await pass(2);
  expect(chain.pool.size).toBe(1);
});

it('sends the cancel again and not the payment, when the node forgets both and the clock was set back', async () => {
  const chain = new PlayedChain();
  const phone = startPhone(chain);
  await Promise.all([phone.pay(shop), pass(1)]);
  vi.setSystemTime(Date.now() - 3_600_000);
  await Promise.all([phone.controller.stopTransaction(phone.findOpen(shop)!.id), pass(1)]);
  chain.forget();
  await pass(30);
  await mine(chain, [phone], 8);
  expect([chain.paid(shop), chain.paid(SENDER)]).toMatchObject([[], [{ nonce: 0 }]]);
});

it.each([
  { act: 'speedUpTransaction', paid: [1, 1] },
  { act: 'stopTransaction', paid: [0, 1] },
] as const)('holds up no later payment when $act has not reached a node that forgot the payment', async (row) => {
  const chain = new PlayedChain();
  const phone = startPhone(chain);
  await Promise.all([phone.pay(shop), pass(1)]);
  chain.forget();
  const offline = vi.spyOn(chain, 'request').mockRejectedValue(new Error('The line is down'));
  await Promise.all([phone.controller[row.act](phone.findOpen(shop)!.id), pass(1)]);
  vi.setSystemTime(Date.now() + 15 * 60_000);
  offline.mockRestore();
  await pass(30);
  await mine(chain, [phone], 10);
  await Promise.all([phone.pay(friend), pass(1)]);
  await mine(chain, [phone], 2);
  expect([chain.paid(shop).length, chain.paid(friend).length]).toEqual(row.paid);
});

it('does not make a payment that the network forgot while the wallet was closed for months', async () => {
  const chain = new PlayedChain();
  const first = startPhone(chain);
  await Promise.all([first.pay(shop), pass(1)]);
  first.controller.destroy();
  chain.forget();
  vi.setSystemTime(Date.now() + 180 * 24 * 3_600_000);
  const phone = startPhone(chain, first.controller.state);
  phone.controller.init();
  await pass(30);
  await Promise.all([phone.pay(friend), pass(1)]);
  await mine(chain, [phone], 2);
  expect([chain.paid(shop), chain.paid(friend)]).toMatchObject([[], [{ nonce: 0 }]]);
  expect(phone.isToldAsOpen(shop)).toBe(false);
});

it('reports a payment as made that another node mines after the network had lost it for weeks', async () => {
  const chain = new PlayedChain();
  let phone = startPhone(chain);
  const startAnew = async () => {
    phone.controller.destroy();
    vi.setSystemTime(Date.now() + 20 * 24 * 3_600_000);
    phone = startPhone(chain, phone.controller.state);
    phone.controller.init();
    await pass(30);
  };
  await Promise.all([phone.pay(shop), pass(1)]);
  chain.forget();
  await startAnew();
  expect(phone.controller.state.transactions).toMatchObject([{ status: 'failed' }]);
  for (const [hash, transaction] of chain.seen) chain.pool.set(hash, transaction);
  chain.mine();
  await startAnew();
  expect(phone.isToldAsMade(shop)).toBe(true);
});

it.each([
  { when: 'at once', isStartedAnew: false },
  { when: 'after the next start', isStartedAnew: true },
])('reports a payment as made when its cancel has lost its block to it $when', async ({ isStartedAnew }) => {
  const chain = new PlayedChain();
  let phone = startPhone(chain);
  await Promise.all([phone.pay(shop), pass(1)]);
  await Promise.all([phone.controller.stopTransaction(phone.findOpen(shop)!.id), pass(1)]);
  await mine(chain, [phone]);
  expect(phone.isToldAsMade(SENDER)).toBe(true);
  if (isStartedAnew) {
    phone.controller.destroy();
    phone = startPhone(chain, phone.controller.state);
    phone.controller.init();
    await pass(5);
  }
  chain.reorganise(1, { keepsOldForms: true });
  await mine(chain, [phone], 20);
  expect(chain.paid(shop)).toHaveLength(1);
  expect([phone.isToldAsMade(shop), phone.isToldAsMade(SENDER)]).toEqual([true, false]);
});

it.each([
  { what: 'whose receipt comes many quick blocks late', receiptLag: 9, answer: 'given' },
  { what: 'for which the node has answered with another hash', receiptLag: 0, answer: 'other hash' },
] as const)('never reports a payment as lost $what', async ({ receiptLag, answer }) => {
  const chain = new PlayedChain();
  const phone = startPhone(chain);
  const dropped = vi.fn();
  chain.receiptLag = receiptLag;
  chain.answers.push(answer);
  await Promise.all([phone.pay(shop), pass(1)]);
  for (let second = 0; second < 30; second++) {
    chain.mine();
    await pass(1);
    if (phone.controller.state.transactions[0]?.status === 'dropped') dropped();
  }
  expect(dropped).not.toHaveBeenCalled();
  expect(phone.isToldAsMade(shop)).toBe(true);
});

/** Returns the same sequence of numbers for a seed. */
function createRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647;
  };
}

/**
 * Two phones pay, speed up and cancel while the chain and the node fail at random. Then the faults stop, and the
 * phones' records are compared with the chain.
 */
async function run(seed: number): Promise<string[]> {
  const random = createRandom(seed);
  const pick = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)] as Item;
  const chain = new PlayedChain();
  const phones = [startPhone(chain), startPhone(chain)];
  const payments: { to: Hex; phone: Phone }[] = [];
  let gwei = 2;
  const pay = () => {
    const payment = { to: `0x${(payments.length + 1).toString(16).padStart(40, '0')}` as Hex, phone: pick(phones) };
    payments.push(payment);
    payment.phone.pay(payment.to, { gwei }).catch(() => {});
  };
  const replace = (how: 'stopTransaction' | 'speedUpTransaction') => {
    const open = payments.flatMap(({ to, phone }) => ({ phone, id: phone.findOpen(to)?.id })).filter(({ id }) => id);
    const chosen = open.length > 0 ? pick(open) : undefined;
    if (chosen?.id) chosen.phone.controller[how](chosen.id).catch(() => {});
  };
  const events = [
    pay,
    pay,
    pay,
    () => replace('speedUpTransaction'),
    () => replace('stopTransaction'),
    () => chain.mine(),
    () => chain.mine(),
    () => chain.mine(),
    () => chain.reorganise(1 + Math.floor(random() * 3), { keepsOldForms: random() < 0.5 }),
    () => chain.forget(),
    () => chain.answers.push(pick(['refused', 'lost before', 'lost after', 'other hash'])),
    () => {
      chain.lag = Math.floor(random() * 3);
      chain.receiptLag = Math.floor(random() * 3);
    },
    () => vi.setSystemTime(Date.now() + (random() - 0.5) * 7_200_000),
    () => {
      gwei = Math.ceil(gwei * (1 + random()));
      chain.baseFee = BigInt(gwei - 1) * 1_000_000_000n;
    },
  ];
  for (let step = 0; step < 40; step++) {
    pick(events)();
    for (const { hearOfBlock } of phones) hearOfBlock();
    await pass(pick([0, 1, 5, 20]));
  }

  Object.assign(chain, { lag: 0, receiptLag: 0, baseFee: 1_000_000_000n });
  chain.answers.length = 0;
  for (let round = 0; round < 8; round++) {
    await mine(chain, phones, 12);
    for (const { controller, pay: payAt } of phones) {
      const held = controller.state.transactions.find(
        ({ status, missingNonce }) => status === 'submitted' && missingNonce,
      );
      if (held) await Promise.all([payAt(SENDER, { gwei, nonce: held.missingNonce }).catch(() => {}), pass(2)]);
    }
  }
  return payments.flatMap(({ to, phone }) => {
    const times = chain.paid(to).length;
    const isRight = times < 2 && phone.isToldAsMade(to) === (times === 1) && !phone.isToldAsOpen(to);
    return isRight ? [] : `run ${seed}: the payment to ${Number(to)} was made ${times} times`;
  });
}

/** The number of random runs. After a change to publishing or tracking, try more, for example RUNS=200. */
const RUNS = Number(process.env.RUNS ?? 10);
it('makes each payment once, or reports that it was not made, whatever phones, nodes, clocks and fees do', async () => {
  const faults: string[] = [];
  for (let seed = 1; seed <= RUNS; seed++) faults.push(...(await run(seed)));
  expect(faults).toEqual([]);
}, 600_000);
