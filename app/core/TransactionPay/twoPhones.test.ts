import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { type connectToChain, type LocalWorld, stablecoins, tokens } from 'local-world';
import { erc20Abi } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type Payer, startPayer } from '~/test/startPayer';

const recipient: Hex = '0x00000000000000000000000000000000000face2';
const { arbitrumUsdc } = stablecoins;
const FIFTY = 50_000_000n;

let world: LocalWorld;
let arbitrum: ReturnType<typeof connectToChain>;
/** Both hold one phrase. */
let phones: [Payer, Payer];

beforeAll(async () => {
  ({
    world,
    chains: [, arbitrum],
  } = await startAppWorld(1, 42161));
  const first = await startPayer();
  vi.resetModules();
  phones = [first, await startPayer()];
}, 180_000);
afterAll(async () => {
  for (const phone of phones ?? []) await phone.stop();
  await world.stop();
}, 60_000);

const readDollars = () =>
  arbitrum.readContract({ address: arbitrumUsdc.address, abi: erc20Abi, functionName: 'balanceOf', args: [recipient] });

async function ask(phone: Payer, token: Hex) {
  const id = await phone.addDeposit({ to: recipient, token: arbitrumUsdc.address, units: FIFTY });
  await phone.payWith(id, token);
  return id;
}

it.each([
  { money: 'the coin', token: ZERO_ADDRESS, isAtOnce: false },
  { money: 'the coin', token: ZERO_ADDRESS, isAtOnce: true },
  { money: 'a token', token: tokens.coin.address, isAtOnce: false },
  { money: 'a token', token: tokens.coin.address, isAtOnce: true },
])(
  'pays once with $money of another chain when two phones ask the same, at once: $isAtOnce',
  async (one) => {
    const { isAtOnce, token } = one;
    const had = await readDollars();
    const [first, second] = [await ask(phones[0], token), await ask(phones[1], token)];
    await phones[0].approve(first);
    if (!isAtOnce) await phones[0].settle(first, { status: 'confirmed' });
    const refusal = await phones[1].approve(second).catch((error) => error);
    if (isAtOnce) {
      // Nobody could know of the other payment before this one was prepared.
      await phones[1].settle(second, { status: 'failed', error: { code: 'repeated' } });
    } else {
      expect(refusal).toMatchObject({ name: 'NoLongerDueError', code: 'doubtful' });
      expect(phones[1].read(second)).toBeUndefined();
    }
    await phones[0].settle(first, { status: 'confirmed' });
    const arrived = (await readDollars()) - had;
    expect(arrived).toBeLessThan(2n * FIFTY);

    // Who asks again means another one. The chain tells whole seconds apart.
  await new Promise((resolve) => setTimeout(resolve, 2_500));
    const again = await ask(phones[1], token);
    await phones[1].approve(again);
    await phones[1].settle(again, { status: 'confirmed' });
    expect((await readDollars()) - had).toBe(2n * arrived);
  await new Promise((resolve) => setTimeout(resolve, 2_500));
  },
  120_000,
);
