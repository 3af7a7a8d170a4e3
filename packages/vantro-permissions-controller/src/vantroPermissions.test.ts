/*
 * Tests the package through its public exports, with a messenger that answers in place of the
 * Moxel. Caveats are encoded by the `create...Caveats` helpers and then decoded by the controller,
 * so both directions have to agree on the layout. Further cases cover the optional rules, refused
 * input, a clock that runs backwards, and a revocation that overlaps a fetch.
 */
import {
  type Caveat,
  createAllowedCalldataTerms,
  createRedeemerTerms,
  createTimestampTerms,
} from '@nembra/delegation-controller';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import { type Hex, toChecksumAddress } from '@nembra/primitives';
import { TEST_TIME, TestRootMessenger } from '@nembra/test-kit';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import {
  type ContractAddresses,
  createErc20TokenAllowanceCaveats,
  createErc20TokenPeriodicCaveats,
  createErc20TokenStreamCaveats,
  createNativeTokenAllowanceCaveats,
  createNativeTokenPeriodicCaveats,
  createNativeTokenStreamCaveats,
  type EnforcerName,
  VantroPermissionsController,
  type VantroPermissionsControllerActions,
  type VantroPermissionsControllerEvents,
  type VantroPermissionsControllerMessenger,
} from './index';

const YEAR_MS = 365 * 86_400_000;
const NAMES: EnforcerName[] = [
  'timestampEnforcer',
  'nonceEnforcer',
  'redeemerEnforcer',
  'valueLteEnforcer',
  'exactCalldataEnforcer',
  'allowedCalldataEnforcer',
  'allowedTargetsEnforcer',
  'erc20PeriodTransferEnforcer',
  'erc20StreamingEnforcer',
  'nativeTokenPeriodTransferEnforcer',
  'nativeTokenStreamingEnforcer',
  'approvalRevocationEnforcer',
];
/**
 * Repeats a three-character pattern to 42 digits and cuts it to 40, so digit 1 gives
 * `0xab1ab1...`. Digits must stay below 16 to fill one hex place. The letters are lower case, so
 * matching works only if the controller normalises both sides.
 */
const addressOf = (digit: number): Hex => `0x${`ab${digit.toString(16)}`.repeat(14).slice(0, 40)}`;
/**
 * Uses digits 0 to 11, by position in `NAMES`. The other fixtures use 13 to 15, so they cannot
 * collide with an enforcer.
 */
const contracts = Object.fromEntries(NAMES.map((name, index) => [name, addressOf(index)])) as ContractAddresses;
/**
 * Added by hand to the encoded caveats, because the decoders require exactly one nonce caveat.
 */
const nonce: Caveat = { enforcer: contracts.nonceEnforcer, terms: '0x00', args: '0x' };
const token = addressOf(13);
const PROVIDER = 'npm:provider';
/**
 * The root authority; `reconstructDecodedPermission` refuses any other.
 */
const ROOT: Hex = `0x${'f'.repeat(64)}`;

/**
 * Builds a fresh controller for each call, so tests share no state. The default handler answers
 * null, which suffices for tests that only decode.
 */
function start(handleRequest: () => Promise<unknown> = async () => null) {
  const root = new TestRootMessenger<
    VantroPermissionsControllerActions | MoxelControllerActions,
    VantroPermissionsControllerEvents
  >();
  root.answer({ 'MoxelController:handleRequest': handleRequest });
  const messenger: VantroPermissionsControllerMessenger = root.createChild('VantroPermissionsController', {
    actions: ['MoxelController:handleRequest'],
  });
  return new VantroPermissionsController({
    messenger,
    config: { supportedPermissionTypes: [], vantroPermissionsProviderMoxelId: PROVIDER },
    // Knows a single chain, so that another chain id exercises the missing-contracts error.
    getContracts: (chainId) => (chainId === '0x1' ? contracts : undefined),
  });
}

/**
 * Passes the provider's id as the caller, since other origins are refused, and a site as the
 * origin of the permission itself.
 */
const decode = (caveats: Caveat[], { chainId = '0x1', origin = PROVIDER }: { chainId?: Hex; origin?: string } = {}) =>
  start().decodePermissionFromPermissionContextForOrigin({
    origin,
    chainId,
    delegation: { caveats, delegator: addressOf(14), delegate: addressOf(15), authority: ROOT },
    metadata: { justification: 'Rent', origin: 'https://rent.example' },
  });

/**
 * The maximum of 100 exceeds the initial amount of 1, as the stream validator demands.
 */
const stream = { initialAmount: '0x1', maxAmount: '0x64', amountPerSecond: '0x2', startTime: 9 } as const;

describe('decodes the same permission that was encoded', () => {
  it.each([
    [
      'erc20-token-periodic',
      createErc20TokenPeriodicCaveats,
      { tokenAddress: token, periodAmount: '0xa', periodDuration: 86_400, startTime: 9 },
    ],
    [
      'native-token-periodic',
      createNativeTokenPeriodicCaveats,
      { periodAmount: '0xa', periodDuration: 86_400, startTime: 9 },
    ],
    ['erc20-token-stream', createErc20TokenStreamCaveats, { tokenAddress: token, ...stream }],
    ['native-token-stream', createNativeTokenStreamCaveats, stream],
    [
      'erc20-token-allowance',
      createErc20TokenAllowanceCaveats,
      { tokenAddress: token, allowanceAmount: `0x${'a'.padStart(64, '0')}`, startTime: 9 },
    ],
    [
      'native-token-allowance',
      createNativeTokenAllowanceCaveats,
      { allowanceAmount: `0x${'a'.padStart(64, '0')}`, startTime: 9 },
    ],
  ] as const)('%s', (type, create, data) => {
    // The same `data` object is both the input of the encoder and the expected output. Its hex
    // forms must therefore match the decoder's: allowance amounts are padded to 64 digits, while
    // the others are as short as `0xa`.
    const caveats = [...create({ permission: { data }, contracts }), nonce];
    expect(decode(caveats).permission).toEqual({ type, data, justification: 'Rent' });
  });
});

it('reads the expiry, the recipient and the delegate, and refuses incomplete data', () => {
  const data = { tokenAddress: token, periodAmount: '0xa', periodDuration: 3_600, startTime: 9 } as const;
  const base = [...createErc20TokenPeriodicCaveats({ permission: { data }, contracts }), nonce];
  // The address is left-padded to a 32-byte word, the form in which a call argument carries it.
  const payee: Hex = `0x${addressOf(14).slice(2).padStart(64, '0')}`;
  const limit = (name: EnforcerName, terms: Hex): Caveat => ({ enforcer: contracts[name], terms, args: '0x' });
  const redeemer = limit('redeemerEnforcer', createRedeemerTerms({ redeemers: [addressOf(15)] }));
  const until = limit('timestampEnforcer', createTimestampTerms({ afterThreshold: 0, beforeThreshold: 77 }));
  const onlyTo = limit('allowedCalldataEnforcer', createAllowedCalldataTerms({ startIndex: 4, value: payee }));

  // The caveats are given as redeemer, expiry, payee, but the rules come back in the order of the
  // config's rule list.
  expect(decode([...base, redeemer, until, onlyTo])).toMatchObject({
    expiry: 77,
    rules: [
      { type: 'expiry', data: { timestamp: 77 } },
      { type: 'redeemer', data: { addresses: [toChecksumAddress(addressOf(15))] } },
      { type: 'payee', data: { addresses: [toChecksumAddress(addressOf(14))] } },
    ],
  });
  const reasonOf = (read: () => unknown) => {
    try {
      read();
      return 'none';
    } catch (error) {
      // Prefers the message of the cause, because a decoding error has a fixed text of its own.
      // Errors without a cause, such as a refused origin, fall back to their own message.
      return String(((error as Error).cause as Error)?.message ?? (error as Error).message);
    }
  };
  const late = limit('timestampEnforcer', createTimestampTerms({ afterThreshold: 1, beforeThreshold: 77 }));
  // Index 36 is 4 + 32, the second argument of the call, so this caveat does not limit the
  // recipient.
  const toAmount = limit('allowedCalldataEnforcer', createAllowedCalldataTerms({ startIndex: 36, value: payee }));
  // The first two cases fail on enforcer addresses: a second nonce, and an unknown enforcer. The
  // last two pass that stage as both periodic and allowance, and both decoders then throw; with
  // two failures the general message replaces the specific ones.
  for (const [caveats, reason] of [
    [[...base, nonce], 'No permission type matches the caveats'],
    [[...base, { ...nonce, enforcer: addressOf(14) }], 'No permission type matches the caveats'],
    [[...base, late], 'No permission type matches the caveats'],
    [[...base, toAmount], 'No permission type matches the caveats'],
  ] as const) {
    expect(reasonOf(() => decode([...caveats]))).toBe(reason);
  }
  expect(reasonOf(() => decode(base, { chainId: '0x2' }))).toBe('Contracts not found for chainId: 0x2');
  expect(reasonOf(() => decode(base, { origin: 'https://site.example' }))).toContain('not allowed');
});

// After the step back, the time since the last sync is negative. A check that only asks whether
// the list is older than the maximum would then keep it for a year.
it('reads the granted permissions again after the clock was set back by a year', async () => {
  const controller = start(async () => [{ permissionResponse: { context: '0xabcd' } }]);
  const clock = vi.spyOn(Date, 'now').mockReturnValue(TEST_TIME);
  // Registered before the first await, so the real clock returns even if an assertion fails.
  onTestFinished(() => clock.mockRestore());
  await controller.initialize();
  clock.mockReturnValue(TEST_TIME - YEAR_MS);
  await controller.initialize();
  // The earlier timestamp proves that the second `initialize` fetched again and stored the new
  // time.
  expect(controller.state.lastSyncedTimestamp).toBe(TEST_TIME - YEAR_MS);
});

it('no longer shows a revoked permission, though a fetch was running', async () => {
  const context = '0xabcd';
  const waiting: (() => void)[] = [];
  let isRevoked = false;
  const controller = start(async () => {
    // The answer is fixed before the wait. The first request therefore still carries the grant
    // when it is released after the revocation has begun, as a slow provider would.
    const answer = isRevoked ? null : [{ permissionResponse: { context } }];
    // Holds back just the first request; later ones find `waiting` filled and answer at once.
    if (waiting.length === 0) await new Promise<void>((resolve) => waiting.push(resolve));
    return answer;
  });
  const early = controller.fetchAndUpdateVantroPermissions();
  isRevoked = true;
  const revocation = controller.submitDirectRevocation({ permissionContext: context });
  // Checked without awaiting, so the revocation must be marked as pending synchronously. The
  // upper-case context shows that the comparison ignores case.
  expect(controller.isPendingRevocation('0xABCD')).toBe(true);
  // Releases the outdated answer while the revocation is in progress.
  waiting[0]!();
  await Promise.all([early, revocation]);
  // The late list must not bring the grant back, and the pending entry must be gone once the
  // revocation settles.
  expect(controller.state).toMatchObject({ grantedPermissions: [], pendingRevocations: [] });
});
