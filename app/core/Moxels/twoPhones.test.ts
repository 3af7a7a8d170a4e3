import { SolScope } from '@nembra/primitives';
import { type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { startMoxelPhone } from '~/test/startWalletMoxels';

const CHAINS = {
  tron: { assetId: 'tron:728126428/slip44:195', to: testWallets.new.tron },
  solana: { assetId: `${SolScope.Mainnet}/slip44:501`, to: testWallets.new.solana },
} as const;
type Name = keyof typeof CHAINS;
type Phone = Awaited<ReturnType<typeof startMoxelPhone>>;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
/** Both phones have the same phrase. */
let phones: [Phone, Phone];

beforeAll(async () => {
  ({ world, control } = await startAppWorld());
  const first = await startMoxelPhone();
  vi.resetModules();
  phones = [first, await (await import('~/test/startWalletMoxels')).startMoxelPhone()];
}, 120_000);
afterAll(async () => {
  for (const { wallet } of phones ?? []) await wallet.Engine.destroyEngine();
  await world.stop();
});

/** Adds blocks without the waiting payments, and returns the number of the newest one. */
const addEmptyBlocks = async (name: Name, blocks: number) =>
  Number(
    name === 'tron'
      ? await control.run('tron', 'addEmptyBlocks', { blocks })
      : await control.run('solana', 'skipBlocks', { blocks, areEmpty: true }),
  );

it.each(['tron', 'solana'] as const)(
  'pays once on %s when two phones approve the same payment, though blocks come between them',
  async (name) => {
    const { assetId, to } = CHAINS[name];
    const chains = phones.map(({ open }) => open(`npm:@nembra/${name}-wallet-moxel`));
    const accounts = await Promise.all(chains.map(async ({ createAccounts }) => (await createAccounts(0, 0))[0]!));
    const pay = (phone: 0 | 1) =>
      chains[phone]!.client('confirmSend', { fromAccountId: accounts[phone]!.id, toAddress: to, assetId, amount: '5' });
    const readBalance = async () => Number((await chains[0]!.balancesOf(accounts[0]!))[assetId]?.amount);
    const had = await readBalance();

    await control.setScenario(name, 'held');
    // Each phone signs for the first block of a span, and both approve within one span here.
    const newest = await addEmptyBlocks(name, 0);
    await addEmptyBlocks(name, 160 + 12 - (newest % 160));
    expect(await pay(0)).toMatchObject({ status: 'submitted' });
    await addEmptyBlocks(name, 3);
    expect(await pay(1)).toMatchObject({ status: 'submitted' });
    await control.setScenario(name, 'normal');
    await vi.waitFor(async () => expect(await readBalance()).toBeLessThan(had - 5), 30_000);
    // A second payment would be in one of the next blocks.
    await new Promise((resolve) => setTimeout(resolve, 4_000));
    expect(await readBalance()).toBeGreaterThan(had - 10);

    // On a single phone, two requests mean two payments.
    await control.setScenario(name, 'held');
    for (const _turn of [1, 2]) {
      expect(await pay(0)).toMatchObject({ status: 'submitted' });
      await addEmptyBlocks(name, 1);
    }
    await control.setScenario(name, 'normal');
    await vi.waitFor(async () => expect(await readBalance()).toBeLessThan(had - 15), 30_000);
  },
  90_000,
);

it('pays on Solana through a node that tells no single blocks', async () => {
  const { client, createAccounts, balancesOf } = phones[0].open('npm:@nembra/solana-wallet-moxel');
  const { assetId, to } = CHAINS.solana;
  const [own] = await createAccounts(0, 0);
  const readBalance = async () => Number((await balancesOf(own!))[assetId]?.amount);
  const had = await readBalance();
  await control.setScenario('solana', 'without-blocks');
  const payment = { fromAccountId: own!.id, toAddress: to, assetId, amount: '1' };
  expect(await client('confirmSend', payment)).toMatchObject({ status: 'submitted' });
  await vi.waitFor(async () => expect(await readBalance()).toBeLessThan(had - 1), 30_000);
});
