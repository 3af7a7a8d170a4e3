/*
 * Tests the package mostly through its public entry point, with a fake messenger in place of the
 * other controllers. `startAccounts` and `startBalances` register canned answers on a root
 * messenger and give the real controller or service a child that may call only the listed actions.
 * Each call builds a new messenger, so the tests share constants but no state. The last test calls
 * one upgrade step directly with a messenger made by hand.
 */
import { HttpError } from '@nembra/controller-host';
import { type Keyring, KeyringControllerError, KeyringTypes } from '@nembra/keyring-controller';
import { TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import {
  MoneyAccountBalanceService,
  type MoneyAccountBalanceServiceMessenger,
  MoneyAccountController,
  type MoneyAccountControllerMessenger,
  MoneyHistoryPageSchema,
  parseKravoApiConfig,
  parseVaultConfig,
} from './index';
import { associateAddressStep } from './upgrade/associateAddressStep';

const ADDRESS = `0x${'ab'.repeat(20)}` as const;
/**
 * Valid as a whole, so a test can spoil a single field and know what caused the failure.
 */
const VAULT = {
  accountantAddress: `0x${'1'.repeat(40)}`,
  boringVault: `0x${'2'.repeat(40)}`,
  lensAddress: `0x${'3'.repeat(40)}`,
  tellerAddress: `0x${'4'.repeat(40)}`,
  chainId: '0x8f',
  underlyingToken: `0x${'5'.repeat(40)}`,
};

/**
 * Plays the keyring controller for a wallet with one HD keyring for each phrase. New money
 * keyrings are kept in `made`, outside the controller's state, so they outlive `clearState`. The
 * phrase id 'broken' makes the creation fail.
 */
function startAccounts(phrases: string[]) {
  const root: TestRootMessengerOf<MoneyAccountControllerMessenger> = new TestRootMessenger();
  const made: { type: string; entropySource: string; getAccounts(): Promise<string[]> }[] = [];
  const entry = (type: string, id: string, accounts: string[]) => ({ type, accounts, metadata: { id, name: '' } });
  const add = vi.fn(async (_type: string, options: unknown) => {
    const { entropySource } = options as { entropySource: string };
    if (entropySource === 'broken') throw new Error('No seed');
    // The first keyring gets 0x111…, the second 0x222…. This gives 40 digits for up to nine
    // keyrings; a tenth would get 80.
    const address = `0x${String(made.length + 1).repeat(40)}`;
    made.push({ type: KeyringTypes.money, entropySource, getAccounts: async () => [address] });
    return { id: entropySource, name: '' };
  });
  root.answer({
    'KeyringController:getState': () =>
      ({ isUnlocked: true, keyrings: phrases.map((id) => entry(KeyringTypes.hd, id, [])) }) as never,
    'KeyringController:addNewKeyring': add,
    'KeyringController:withKeyring': async (selector, operation) => {
      // Handles both kinds of selector: a filter is run on each keyring, and an id is compared
      // with the entropy source, which `add` also returns as the new keyring's id.
      const found = made.find((keyring) =>
        'filter' in selector
          ? selector.filter(keyring as unknown as Keyring, { id: '', name: '' } as never)
          : 'id' in selector && selector.id === keyring.entropySource,
      );
      if (!found) throw new KeyringControllerError('Keyring not found', 'keyring-not-found');
      return operation({ keyring: found as unknown as Keyring, metadata: {} as never });
    },
  });
  const messenger = root.createChild('MoneyAccountController', {
    actions: ['KeyringController:getState', 'KeyringController:addNewKeyring', 'KeyringController:withKeyring'],
  }) as MoneyAccountControllerMessenger;
  return { add, controller: new MoneyAccountController({ messenger }) };
}

it('creates one account for each phrase, and the same one again after `clearState`', async () => {
  // 'broken' stands in the middle to show that its failure does not keep the phrase after it from
  // getting an account.
  const { add, controller } = startAccounts(['first', 'broken', 'second']);
  // Two calls at once must not create an account twice. `allSettled` is needed because the broken
  // phrase makes `init` reject.
  await Promise.allSettled([controller.init(), controller.init()]);
  const { moneyAccounts } = controller.state;
  expect(Object.values(moneyAccounts).map(({ options }) => options.entropy.id)).toEqual(['first', 'second']);
  controller.clearState();
  await expect(controller.init()).rejects.toThrow('No seed');
  expect(controller.state.moneyAccounts).toEqual(moneyAccounts);
  // Counts the calls of all rounds. Two in total means that the `init` after `clearState` found
  // the existing keyrings and added none.
  expect(
    add.mock.calls.filter(([, options]) => (options as { entropySource: string }).entropySource !== 'broken'),
  ).toHaveLength(2);
});

/**
 * No network configuration is returned, so reads from the chain fail and only the API can supply a
 * balance. `flags` sets the vault and the policy, and `balance` is the API's answer.
 */
function startBalances(flags: Record<string, unknown>, balance: unknown) {
  const root: TestRootMessengerOf<MoneyAccountBalanceServiceMessenger> = new TestRootMessenger();
  root.answer({
    'RemoteFeatureFlagController:getState': () => ({ remoteFeatureFlags: flags }) as never,
    'MoneyAccountApiDataService:fetchPositions': async () => ({ balance }) as never,
    'NetworkController:getNetworkConfigurationByChainId': () => undefined,
  });
  const messenger = root.createChild('MoneyAccountBalanceService', {
    actions: [
      'RemoteFeatureFlagController:getState',
      'MoneyAccountApiDataService:fetchPositions',
      'NetworkController:getNetworkConfigurationByChainId',
    ],
    events: ['RemoteFeatureFlagController:stateChange'],
  }) as MoneyAccountBalanceServiceMessenger;
  // Without retries, a failing source reports its error at once.
  const policyOptions = { maxRetries: 0 };
  const service = new MoneyAccountBalanceService({ messenger, vedaApiUrl: 'https://veda.example', policyOptions });
  service.init();
  return service;
}
const amounts = (kusd_balance: string, vkusd_value_in_kusd: string, total_balance: string) => ({
  kusd_balance,
  vkusd_value_in_kusd,
  total_balance,
});

// The first row lies above 9007199254740991, the largest safe integer, where sums of plain numbers
// lose digits. The second has a wrong total, as 5 + 7 is 12. In the last two the sums are right
// (-1 + 7 = 6 and 1 + 1.5 = 2.5), so only the format can be the reason for refusing them.
it.each([
  ['9007199254740993', '1', '9007199254740994', undefined],
  ['5', '7', '13', 'Invalid balance invariant: totalBalance (13) must equal kusdBalance (5) + vkusdValueInKusd (7)'],
  ['-1', '7', '6', "Invalid kusdBalance: expected a non-negative integer string, got '-1'"],
  ['1', '1.5', '2.5', "Invalid vkusdValueInKusd: expected a non-negative integer string, got '1.5'"],
])(
  'with the node down, uses the API’s amounts %s, %s and %s only if they are valid',
  async (held, worth, total, message) => {
    const service = startBalances({ moneyAccountVaultConfig: VAULT }, amounts(held, worth, total));
    const asked = service.fetchBalanceWithFallback(ADDRESS);
    if (!message) {
      expect(await asked).toMatchObject({ totalBalance: total, source: 'api', usedFallback: true });
    } else {
      // The chain is the primary source by default, so its error comes first and the validation
      // error of the API's amounts second.
      await expect(asked).rejects.toMatchObject({ errors: [expect.anything(), expect.objectContaining({ message })] });
    }
  },
);

it('reports an unknown balance when the API has none, and reads only the allowed sources', async () => {
  // Without flags there is no vault to read, and a null balance from the API must surface as an
  // error, not as zero.
  await expect(startBalances({}, null).fetchBalanceWithFallback(ADDRESS)).rejects.toMatchObject({
    errors: [{ name: 'VaultConfigNotAvailableError' }, { name: 'MoneyAccountBalanceUnavailableError' }],
  });
  // The API would have valid amounts here, 1 + 1 = 2. `toMatchObject` compares the length of
  // arrays, so the single error shows that the API was not tried.
  const only = startBalances({ moneyAccountBalanceSource: 'rpc-only' }, amounts('1', '1', '2'));
  await expect(only.fetchBalanceWithFallback(ADDRESS)).rejects.toMatchObject({ errors: [expect.anything()] });
});

it('drops a vault whose configuration becomes invalid, and still follows later flags', async () => {
  const service = startBalances({ moneyAccountVaultConfig: VAULT }, null);
  // '0x22' is too short for an address. The change is refused with an error, and the valid vault
  // from before must not stay in use either, which the next expectation checks.
  expect(() =>
    service.onRemoteFeatureFlagChange({ moneyAccountVaultConfig: { ...VAULT, boringVault: '0x22' } }),
  ).toThrow('boringVault');
  await expect(service.getExchangeRate()).rejects.toMatchObject({ name: 'VaultConfigNotAvailableError' });
  // The configuration may also arrive as JSON text.
  expect(parseVaultConfig(JSON.stringify(VAULT))).toEqual(VAULT);
});

it('refuses a flag for the upgrade service that contains more than a URL', () => {
  expect(parseKravoApiConfig(null)).toBeUndefined();
  // The extra `key` causes the failure, since the schema is strict and does not just drop unknown
  // properties.
  expect(() => parseKravoApiConfig({ baseUrl: 'https://kravo.example', key: 'x' })).toThrow();
});

it('leaves out only the invalid history item', async () => {
  const { parse } = await import('valibot');
  const good = {
    hash: `0x${'a'.repeat(64)}`,
    time: 1_700_000_000_000,
    kind: 'card',
    amount: 2_500_000,
    token: { symbol: 'kUSD', decimals: 6 },
    chainId: '0x8f',
  };
  // In turn: no object, no hash, a negative amount, and a token without a symbol and with
  // impossible decimals. The good item comes last, so it has to survive the bad ones before it.
  // Its numeric amount 2500000 comes out as the string '2500000'.
  const bad = [null, { ...good, hash: undefined }, { ...good, amount: '-3' }, { ...good, token: { decimals: 999 } }];
  expect(parse(MoneyHistoryPageSchema, { items: [...bad, good] }).items).toEqual([{ ...good, amount: '2500000' }]);
});

// `known` holds the answers to successive lookups of the user's addresses. The first list is
// empty, so the step tries to associate the address and gets a 409; the second lookup then
// decides. The address is found, is still missing, or the lookup fails and the 409 itself is
// reported. The first row's address has upper-case digits, so the comparison must ignore case.
it.each([
  { known: [[], [{ address: ADDRESS.toUpperCase().replace('0X', '0x') }]], outcome: 'already-done' },
  { known: [[], []], outcome: /associated with a different KRAVO profile/ },
  { known: [[], undefined], outcome: /status '409'/ },
])('an address that already belongs to a user: $outcome', async ({ known, outcome }) => {
  const answers = [...known];
  const messenger = {
    call: async (action: string) => {
      if (action.endsWith('signPersonalMessage')) return '0x';
      if (action.endsWith('associateAddress'))
        throw new HttpError(409, "POST /v1/auth/address failed with status '409'");
      const answer = answers.shift();
      // An empty list is truthy and is returned as an answer; only undefined makes the lookup
      // fail.
      if (!answer) throw new Error('down');
      return answer;
    },
  };
  const run = associateAddressStep.run({ address: ADDRESS, messenger } as never);
  if (typeof outcome === 'string') expect(await run).toBe(outcome);
  else await expect(run).rejects.toThrow(outcome);
});
