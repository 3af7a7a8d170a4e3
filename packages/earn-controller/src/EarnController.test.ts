/*
 * Runs the real controller against a fake messenger, a fake `fetch` and a fake function for
 * sending transactions. `start` builds the controller and returns the `selected` object, through
 * which a test changes the account or network; `answerAll` replaces `fetch` with fixed answers.
 * The tests cover which transactions are sent, what survives a failed refresh or start, and which
 * late responses must be dropped. Changing `selected` tells the controller nothing by itself, so a
 * test that needs a reaction also publishes the event.
 */
import { sampleAccount, TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { TransactionType } from '@nembra/transaction-controller';
import { afterEach, expect, it, vi } from 'vitest';
import { DEFAULT_POOLED_STAKING_CHAIN_STATE, EarnController, type EarnControllerMessenger } from './index';

const POOL = `0x${'a'.repeat(40)}` as const;
/**
 * `operation` spells this address with capital Bs, and its deposit must still find the pool.
 */
const TOKEN = `0x${'b'.repeat(40)}` as const;
const OTHER = `0x${'c'.repeat(40)}`;

function start() {
  const root: TestRootMessengerOf<EarnControllerMessenger> = new TestRootMessenger();
  // The answers below read this object at each call, so a change to it takes effect at once,
  // without a new controller.
  const selected = { chainId: '0x1', address: sampleAccount.address as string | undefined };
  root.answer({
    'NetworkController:getState': () =>
      ({ selectedNetworkClientId: selected.chainId, networkConfigurationsByChainId: { '0x1': {} } }) as never,
    'NetworkController:getNetworkClientById': (id) => {
      // Lets a test make the start fail by selecting an id without `0x`.
      if (!id.startsWith('0x')) throw new Error(`No network client "${id}"`);
      return { configuration: { chainId: id } } as never;
    },
    'AccountTreeController:getAccountsFromSelectedAccountGroup': () =>
      selected.address ? [{ ...sampleAccount, address: selected.address }] : [],
  });
  const messenger = root.createChild('EarnController', {
    actions: [
      'NetworkController:getState',
      'NetworkController:getNetworkClientById',
      'AccountTreeController:getAccountsFromSelectedAccountGroup',
    ],
    events: [
      'AccountTreeController:stateChange',
      'AccountTreeController:selectedAccountGroupChange',
      'TransactionController:transactionConfirmed',
      'NetworkController:networkDidChange',
    ],
  }) as EarnControllerMessenger;
  // Records the call and sends nothing.
  const addTransactionFn = vi.fn(async () => ({ transactionMeta: {} }) as never);
  const reportError = vi.fn();
  const controller = new EarnController({
    messenger,
    addTransactionFn,
    apiUrl: 'https://staking.example',
    lendingPools: [{ chainId: 1, protocol: 'aave', pool: POOL, tokens: [TOKEN] }],
    allowExternalServices: () => true,
    reportError,
  });
  return { addTransactionFn, controller, reportError, root, selected };
}

/**
 * The first matching pattern wins, so `apys/averages` has to stand before `apys`, which matches
 * its address as well. A test also reads the averages by their index, 1.
 */
const ANSWERS: [RegExp, object][] = [
  [/eligibility/, { eligible: true }],
  [/apys\/averages/, { oneDay: '1', oneWeek: '2', oneMonth: '3', threeMonths: '4', sixMonths: '5', oneYear: '6' }],
  [/apys/, [{ timestamp: 1, dailyApy: '3' }]],
  [/markets/, { markets: [] }],
  [/positions/, { positions: [] }],
];
/**
 * The override goes first; where it returns undefined, the table answers. A request that neither
 * knows gets an error body that says 503, while the response itself has the default status 200, so
 * only the body shows the failure.
 */
function answerAll(override: (url: string) => object | undefined = () => undefined) {
  const fetching = vi.fn(async (url: string) => {
    const body = override(url) ?? ANSWERS.find(([path]) => path.test(url))?.[1];
    return new Response(JSON.stringify(body ?? { name: 'HttpException', status: 503, message: `No ${url.slice(-7)}` }));
  });
  vi.stubGlobal('fetch', fetching);
  return fetching;
}
afterEach(() => vi.unstubAllGlobals());

/**
 * The network client here is deliberately not that of chain 1: the test expects `0x1` to be used
 * instead. A gas limit of `none` must leave the property out of the transaction.
 */
const operation = {
  amount: '5',
  chainId: 1,
  protocol: 'aave',
  underlyingTokenAddress: `0x${'B'.repeat(40)}`,
  gasOptions: { gasLimit: 'none' },
  txOptions: { networkClientId: '0x2105', type: TransactionType.lendingDeposit },
} as const;

it('lends on the market’s chain, and sends nothing while another one is selected', async () => {
  answerAll();
  const { addTransactionFn, controller, root, selected } = start();
  await controller.init();
  await controller.executeLendingDeposit(operation);
  // The cast is needed because the fake declares no parameters, so its recorded calls are typed as
  // empty.
  const [[params, options]] = addTransactionFn.mock.calls as unknown as [[object, object]];
  expect(params).toMatchObject({ from: sampleAccount.address, to: POOL, value: '0x0', chainId: '0x1' });
  expect(params).not.toHaveProperty('gasLimit');
  expect(options).toMatchObject({ networkClientId: '0x1', isInternal: true, type: 'lendingDeposit' });

  // No event is published yet, so the first refusal has to come from reading the current network.
  // The later refusals cover the time after the event and a missing account.
  selected.chainId = '0x2105';
  await expect(controller.executeLendingDeposit(operation)).rejects.toThrow('not that of the market');
  root.publishAs('NetworkController:networkDidChange', { selectedNetworkClientId: '0x2105' } as never);
  await expect(controller.executeLendingTokenApprove(operation)).rejects.toThrow('Transaction data not found');
  selected.address = undefined;
  await expect(controller.executeLendingWithdraw(operation)).rejects.toThrow('No EVM-compatible account');
  // The one call is the first deposit; none of the three refused operations got this far.
  expect(addTransactionFn).toHaveBeenCalledTimes(1);
});

it('keeps the data that could be read, and reports everything that could not', async () => {
  answerAll();
  const { controller } = start();
  await controller.refreshPooledStakingVaultApyAverages(10);
  // Only the averages differ from the defaults, so a refresh of one part must leave the others
  // alone.
  expect(controller.state.pooled_staking[1]).toEqual({
    ...DEFAULT_POOLED_STAKING_CHAIN_STATE,
    vaultApyAverages: ANSWERS[1]![1],
  });
  // The pattern needs two 503s in one message, so a refresh that stopped at its first failure
  // would not pass.
  await expect(controller.refreshPooledStakingData()).rejects.toThrow(
    /^Failed to refresh some staking data: .*503.*, .*503/,
  );
  expect(controller.state.pooled_staking[1]?.vaultDailyApys).toHaveLength(1);
});

it('starts again after a failed start, and waits for an account', async () => {
  const fetching = answerAll();
  const { controller, root, selected } = start();
  selected.address = undefined;
  selected.chainId = 'nothing';
  await expect(controller.init()).rejects.toThrow('No network client');
  selected.chainId = '0x1';
  // A second call during a start must return the same promise, not start again.
  expect(controller.init()).toBe(controller.init());
  await controller.init();
  expect(fetching).not.toHaveBeenCalled();
  selected.address = sampleAccount.address;
  const tree = { selectedAccountGroup: 'entropy:a/0' } as never;
  // Published twice, yet only one eligibility request may follow.
  root.publishAs('AccountTreeController:stateChange', tree, []);
  root.publishAs('AccountTreeController:stateChange', tree, []);
  await vi.waitFor(() => expect(controller.state.lending.isEligible).toBe(true));
  expect(fetching.mock.calls.filter(([url]) => url.includes('eligibility'))).toHaveLength(1);
});

it('drops the response for an account that is no longer selected', async () => {
  const { controller, root, selected } = start();
  // Only the other account is eligible, so the flag shows whose response was stored.
  answerAll((url) => (url.includes('eligibility') ? { eligible: url.includes(OTHER) } : undefined));
  // Asks for the other account while the sample one is still selected; its `true` must not reach
  // the state.
  const asking = controller.refreshEarnEligibility({ address: OTHER });
  await asking;
  expect(controller.state.pooled_staking.isEligible).toBe(false);
  selected.address = OTHER;
  root.publishAs('AccountTreeController:selectedAccountGroupChange', 'entropy:a/1', 'entropy:a/0');
  await vi.waitFor(() => expect(controller.state.pooled_staking.isEligible).toBe(true));
});

it('does not overwrite newer data with a response from before a transaction', async () => {
  const { controller } = start();
  // One function for each request, in order of sending, so the test decides when each response
  // arrives.
  const answers: ((assets: string) => void)[] = [];
  const fetching = vi.fn(
    () =>
      new Promise<Response>((resolve) => {
        answers.push((assets) => {
          const account = { account: sampleAccount.address, assets, lifetimeRewards: '0', exitRequests: [] };
          resolve(new Response(JSON.stringify({ accounts: [account], exchangeRate: '1' })));
        });
      }),
  );
  vi.stubGlobal('fetch', fetching);
  const ask = async (resetCache: boolean) => {
    const asking = controller.refreshPooledStakes({ resetCache });
    await vi.waitFor(() => expect(answers).toHaveLength(fetching.mock.calls.length));
    const answer = answers.at(-1)!;
    // Answers this one request, waits for its refresh to end and returns the assets then in the
    // state.
    return async (assets: string) => {
      answer(assets);
      await asking;
      return controller.state.pooled_staking[1]?.pooledStakes?.assets;
    };
  };
  // Four requests are open at once and are answered out of order. The last one stores 1, and the
  // second reset replaces it with 3 although it was sent earlier. The older reset and the request
  // from before it arrive too late, so 3 stays.
  const before = await ask(false);
  const first = await ask(true);
  const second = await ask(true);
  const remembered = await ask(false);
  expect(await remembered('1')).toBe('1');
  expect(await second('3')).toBe('3');
  expect(await first('2')).toBe('3');
  expect(await before('1')).toBe('3');
  expect(await (await ask(false))('4')).toBe('4');

  const [remembering, reading] = [await ask(false), await ask(true)];
  // Both open requests belong to the state before the reset, so neither answer may fill it again;
  // a request sent afterwards works as usual.
  controller.resetState();
  expect(await remembering('5')).toBeUndefined();
  expect(await reading('5')).toBeUndefined();
  expect(await (await ask(false))('6')).toBe('6');
});
