import { type Hex, toHex } from '@nembra/primitives';
import { connectToChain, type controlWorld, type LocalWorld, testWallets, tokens } from 'local-world';
import { erc20Abi, parseEther, parseUnits } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine, tokenPayment } from '~/test/startEngine';

const MONAD = 143;
const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const to: Hex = `0x${'78'.repeat(20)}`;
const token = tokens.dollar.address;
const ten = parseUnits('10', 6);

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
/** Both phones have the same phrase. */
let phones: [RunningWallet, RunningWallet];

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(1));
  await chain.setBalance({ address: from, value: 0n });
  const first = await startEngine();
  vi.resetModules();
  phones = [first, await startEngine()];
}, 120_000);
afterAll(async () => {
  for (const { Engine } of phones ?? []) await Engine.destroyEngine();
  await world.stop();
});

const settle = (phone: RunningWallet, id: string) =>
  vi.waitFor(() => expect(phone.read(id)?.status).toBe('confirmed'), 30_000);

it('pays once with the fee in a token, and reports on the second phone that it was paid', async () => {
  const ids = [];
  for (const phone of phones) {
    const { transactionMeta, result } = await phone.add(tokenPayment({ from, token, to, units: ten }));
    result.catch(() => {});
    await vi.waitFor(() => expect(phone.read(transactionMeta.id)?.selectedGasFeeToken).toBe(token));
    ids.push(transactionMeta.id);
  }
  await phones[0].approve(ids[0]!);
  await settle(phones[0], ids[0]!);
  await expect(phones[1].approve(ids[1]!)).rejects.toMatchObject({ name: 'NoLongerDueError', code: 'paid' });
  expect(await chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [to] })).toBe(ten);
}, 60_000);

it.each([
  { blocks: 'manual', when: 'before either payment is in a block' },
  { blocks: 'instant', when: 'while the first payment gets into a block' },
] as const)(
  'pays once with fees that each phone was quoted, when both phones approve $when',
  async ({ blocks }) => {
    const readPaid = () => chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [to] });
    const ask = async (phone: RunningWallet) => {
      const { transactionMeta, result } = await phone.add(tokenPayment({ from, token, to, units: ten }));
      result.catch(() => {});
      await vi.waitFor(() => expect(phone.read(transactionMeta.id)?.selectedGasFeeToken).toBe(token));
      // The price of gas changes with each block.
      await chain.mine({ blocks: 1 });
      return transactionMeta.id;
    };
    const had = await readPaid();
    const ids = [await ask(phones[0]), await ask(phones[1])];
    const fees = phones.map((phone, index) => phone.read(ids[index]!)?.gasFeeTokens?.[0]?.amount);
    expect(new Set(fees).size).toBe(2);
    await control.setBlocks({ chainId: 1, blocks });
    const answers = await Promise.allSettled(phones.map((phone, index) => phone.approve(ids[index]!)));
    if (blocks === 'manual') await chain.mine({ blocks: 1 });
    await control.setBlocks({ chainId: 1, blocks: 'instant' });
    const readEnd = (phone: RunningWallet, index: number) => {
      const { error, status } = phone.read(ids[index]!) ?? { error: (answers[index] as PromiseRejectedResult).reason };
      return status === 'confirmed' ? status : error?.code;
    };
    await vi.waitFor(() => expect(phones.map(readEnd).sort()).toEqual(['confirmed', 'paid']), 30_000);
    expect(await readPaid()).toBe(had + ten);

    // New requests are meant as other payments, on either phone.
    for (const phone of phones) {
      const again = await ask(phone);
      await phone.approve(again);
      await settle(phone, again);
    }
    expect(await readPaid()).toBe(had + 3n * ten);
  },
  60_000,
);

it('pays a sponsored payment once, though both phones have approved it before it is in a block', async () => {
  const monad = connectToChain({ worldUrl: world.url, chainId: MONAD });
  await monad.setBalance({ address: from, value: parseEther('9') });
  const ask = async (phone: RunningWallet) => {
    const networkClientId = phone.Engine.context.NetworkController.findNetworkClientIdByChainId(toHex(MONAD));
    const payment = { from, to, value: toHex(parseEther('3')) };
    const { transactionMeta, result } = await phone.add(payment, { networkClientId });
    result.catch(() => {});
    await vi.waitFor(() => expect(phone.read(transactionMeta.id)?.isGasFeeSponsored).toBe(true));
    return transactionMeta.id;
  };
  const ids = [await ask(phones[0]), await ask(phones[1])];
  await control.setBlocks({ chainId: MONAD, blocks: 'manual' });
  await Promise.all(phones.map((phone, index) => phone.approve(ids[index]!)));
  await monad.mine({ blocks: 1 });
  await control.setBlocks({ chainId: MONAD, blocks: 'instant' });
  for (const [index, phone] of phones.entries()) await settle(phone, ids[index]!);
  expect(await monad.getBalance({ address: to })).toBe(parseEther('3'));

  // A new request is meant as another payment.
  const again = await ask(phones[1]);
  await phones[1].approve(again);
  await settle(phones[1], again);
  expect(await monad.getBalance({ address: to })).toBe(parseEther('6'));
}, 60_000);
