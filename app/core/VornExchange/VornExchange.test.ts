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
import type { StartedWallet } from '~/test/startWallet';

const wallet = testWallets.funded.addresses[0];
const { vorn, usdt } = vornTokens;
const dollars = (amount: string) => parseUnits(amount, 6);
const tokens = (amount: string) => parseUnits(amount, 18);

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let phone: StartedWallet;
let answers: ('yes' | 'no' | 'later')[];
let stopAnswering = () => {};

const play = (scenario: string) => controlWorld(world.url).setScenario('vorn', scenario);
const holds = async () => {
  const read = (address: `0x${string}`) =>
    chain.readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [wallet] });
  return { usdt: await read(usdt.address), vorn: await read(vorn.address) };
};

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', world.url);
  chain = connectToChain({ worldUrl: world.url, chainId: VORN_CHAIN_ID });
  await chain.mint({ token: usdt.address, to: wallet, amount: dollars('1000') });
  await chain.setBalance({ address: wallet, value: parseEther('1') });
});
afterAll(() => world.stop());

beforeEach(async () => {
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  const { startSignedInWallet } = await import('~/test/startWallet');
  phone = await startSignedInWallet(testWallets.funded);
  const { getVornInviterPolicy, registerVornWallet, signVornMessage } = await import('~/util/vorn');
  await registerVornWallet({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
});
afterEach(async () => {
  stopAnswering();
  await play('normal');
  await phone.stop();
});

/** Opens the exchange on the programme's terms, and answers its confirmations in turn. */
async function open(given: typeof answers) {
  const [{ Engine }, { EngineService }, { getVornPublicConfig }, { connectVornNetwork }, { getVornDirectExchange }] =
    await Promise.all([
      import('~/core/Engine'),
      import('~/core/EngineService'),
      import('~/util/vorn'),
      import('~/core/VornNetwork'),
      import('.'),
    ]);
  const config = await getVornPublicConfig();
  await connectVornNetwork(config, { assertCurrent: () => {}, readConfig: () => config });
  EngineService.flushState();
  stopAnswering();
  answers = given;
  const answered = new Set<string>();
  const timer = setInterval(() => {
    for (const id of Object.keys(Engine.context.ApprovalController.state.pendingApprovals)) {
      if (answered.has(id) || answers[0] === 'later') continue;
      answered.add(id);
      if (answers.shift() === 'yes') Engine.acceptPendingApproval(id, undefined, { handleErrors: false });
      else Engine.rejectPendingApproval(id);
    }
  }, 20);
  stopAnswering = () => clearInterval(timer);
  const exchange = getVornDirectExchange(config, wallet);
  await exchange.load();
  return exchange;
}

it('buys at the exchange: first it is allowed exactly the amount, then it takes it', async () => {
  const exchange = await open(['yes', 'yes']);
  const before = await holds();
  await exchange.quote(dollars('250'));
  expect(exchange.state.quote).toMatchObject({ netVornRaw: String(tokens('495')), feeVornRaw: String(tokens('5')) });
  await Promise.all([exchange.buy(), exchange.buy()]);
  expect(exchange.state).toMatchObject({ bought: { vornRaw: String(tokens('495')) }, error: undefined });
  expect(await holds()).toEqual({ usdt: before.usdt - dollars('250'), vorn: before.vorn + tokens('495') });
  const allowance = { abi: erc20Abi, functionName: 'allowance', args: [wallet, vornPlaces.exchange] } as const;
  expect(await chain.readContract({ ...allowance, address: usdt.address })).toBe(0n);
});

it('says why it does not buy, and asks for no confirmation', async () => {
  const exchange = await open([]);
  await exchange.quote(dollars('900000'));
  expect(exchange.state.quoteError).toMatchObject({ code: 'INSUFFICIENT_RESERVE' });
  await play('wrong-code');
  const forged = await open([]);
  await forged.quote(dollars('5'));
  await forged.buy();
  expect(forged.state.error?.message).toContain('deployment does not match');
  await play('normal');
  await open([]);
  await exchange.quote(dollars('5000'));
  await exchange.buy();
  expect(exchange.state.error).toMatchObject({ code: 'INSUFFICIENT_TOKEN_BALANCE' });
  await controlWorld(world.url).run('vorn', 'pauseTrading', { isPaused: true });
  await exchange.quote(dollars('5'));
  expect(exchange.state.quoteError).toMatchObject({ code: 'TRADING_PAUSED' });
  await controlWorld(world.url).run('vorn', 'pauseTrading', { isPaused: false });
});

it('without the exchange pays a purchase once, which can be cancelled as long as it is unpaid', async () => {
  await play('no-exchange');
  const exchange = await open(['no', 'yes']);
  const before = await holds();
  const buy = () => exchange.purchase(dollars('10'), tokens('20'));
  await buy();
  expect(exchange.state).toMatchObject({ error: { code: 'USER_REJECTED' }, purchase: { status: 'WAITING_PAYMENT' } });
  // As after a kill on the confirmation: the payment was noted, and its record is gone.
  const { KeyValueStorage } = await import('~/util/storage');
  const { getVornApiBaseUrl } = await import('~/util/vorn');
  const key = `VORN_PURCHASE_V1:${getVornApiBaseUrl()} ${VORN_CHAIN_ID} ${wallet.toLowerCase()}`;
  const stored = JSON.parse((await KeyValueStorage.getItem(key)) ?? '');
  await KeyValueStorage.setItem(key, JSON.stringify({ ...stored, transactionId: 'gone' }));
  await exchange.cancelPurchase();
  expect(exchange.state.purchase).toMatchObject({ status: 'WAITING_PAYMENT' });
  await exchange.load();
  await exchange.cancelPurchase();
  expect(exchange.state).toMatchObject({ purchase: undefined, error: undefined });
  await Promise.all([buy(), buy()]);
  expect(exchange.state.purchase).toMatchObject({ status: 'COMPLETE' });
  expect(await holds()).toEqual({ usdt: before.usdt - dollars('10'), vorn: before.vorn + tokens('20') });
});
