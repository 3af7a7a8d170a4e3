import {
  connectToChain,
  controlWorld,
  type LocalWorld,
  startLocalWorld,
  testWallets,
  VORN_CHAIN_ID,
  vornPlaces,
  vornTokens,
} from 'local-world';
import { erc20Abi, parseEther, parseUnits } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { answerInTurn, restartVornPhone, startVornPhone, stopVornPhone } from '~/test/startVornPhone';
import type { VornPrivateClaims } from './VornPrivateClaims';

const [wallet] = testWallets.funded.addresses;
const whole = (amount: string) => parseUnits(amount, 18);
const FEE = parseEther('0.0002');

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let claims: VornPrivateClaims;
const send = globalThis.fetch;
const control = () => controlWorld(world.url);
const holds = async () => ({
  vorn: await chain.readContract({
    address: vornTokens.vorn.address,
    abi: erc20Abi,
    functionName: 'balanceOf',
    args: [wallet],
  }),
  fees: await chain.getBalance({ address: vornPlaces.collector }),
});
const open = async (config: Parameters<typeof import('.')['getVornPrivateClaims']>[0]) => {
  claims = (await import('.')).getVornPrivateClaims(config, wallet);
  await claims.load();
};

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', world.url);
  chain = connectToChain({ worldUrl: world.url, chainId: VORN_CHAIN_ID });
  await chain.setBalance({ address: wallet, value: parseEther('1') });
  await control().run('vorn', 'recordPurchase', { wallet, usdt: '100000' });
});
beforeEach(async () => {
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  await control().setScenario('vorn', 'private-points');
  await control().run('vorn', 'settleDay', {});
  await open(await startVornPhone(testWallets.funded));
});
afterEach(async () => {
  vi.restoreAllMocks();
  await stopVornPhone();
});
afterAll(() => world.stop());

/** Such a request does its work or not, and whoever has sent it never hears of it again. */
function cutOff(request: RegExp, when: 'before' | 'after'): Promise<void> {
  return new Promise((resolve) => {
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
      if (!request.test(`${init?.method} ${url} ${init?.body}`)) return send(url, init);
      if (when === 'after') await send(url, init);
      resolve();
      return new Promise(() => undefined);
    });
  });
}

it.each([
  ['before the terms are asked for', /claims.quote/, 'before'],
  ['after the terms were made', /claims.quote/, 'after'],
  ['after they were signed', /claims.+signature/, 'after'],
  ['right after the fee was sent', /eth_sendRawTransaction/, 'after'],
  ['before the fee is booked', /claims.+fee/, 'before'],
  ['after the fee was booked', /claims.+fee/, 'after'],
] as const)('killed %s, pays one fee and brings the VORN once', async (_when, request, when) => {
  const before = await holds();
  answerInTurn(['yes']);
  const isCut = cutOff(request, when);
  claims.quote(String(whole('10'))).then(() => claims.confirm());
  await isCut;
  // What was known of the fee when the app ended is on the disk.
  await vi.waitFor(() => expect(claims.state.action).toBeDefined());
  vi.mocked(globalThis.fetch).mockRestore();

  await open(await restartVornPhone(testWallets.funded));
  answerInTurn(['yes']);
  const isDone = async () => {
    if (!claims.state.claim || !claims.state.isFeeSent) await claims.confirm();
    await claims.load();
    expect(claims.state.claim?.status).toBe('COMPLETED');
  };
  await vi.waitFor(isDone, { timeout: 40_000, interval: 500 });
  const after = await holds();
  expect(after.vorn - before.vorn).toBe(whole('20'));
  expect(after.fees - before.fees).toBe(FEE);
});

it('signs and pays nothing for terms that nobody has committed to', async () => {
  await control().setScenario('vorn', 'changed-claim');
  answerInTurn(['yes']);
  const before = await holds();
  const sign = vi.spyOn(EngineHolder.context.KeyringController, 'signTypedMessage');
  await claims.quote(String(whole('10')));
  expect(claims.state).toMatchObject({ claim: undefined, error: { errorCode: 'PRIVATE_CLAIM_CHANGED' } });
  await claims.confirm();
  expect(sign).not.toHaveBeenCalled();
  expect(await holds()).toEqual(before);
});

it('gives the points free again when the fee was refused and the claim is cancelled', async () => {
  answerInTurn(['no']);
  const { getVornPrivatePointsAccount } = await import('~/util/vorn/earning');
  const { withRestoredVornSession } = await import('~/util/vorn');
  const { config } = claims.context;
  const readPoints = () =>
    withRestoredVornSession(wallet, config.chainId, (session) => getVornPrivatePointsAccount(config, session));
  await claims.quote(String(whole('5')));
  await claims.confirm();
  expect(claims.state).toMatchObject({ error: undefined, claim: { status: 'SIGNED' }, isFeeSent: false });
  expect((await readPoints()).heldUWad).toBe(String(whole('5')));
  await claims.cancel();
  expect(claims.state.claim).toBeUndefined();
  expect((await readPoints()).heldUWad).toBe('0');
});
