import { wait } from '@nembra/controller-host';
import type { KeyringAccount } from '@nembra/primitives';
import { testWallets } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startWalletMoxels } from '~/test/startWalletMoxels';

const CHAINS = {
  tron: { assetId: 'tron:728126428/slip44:195', toAddress: testWallets.new.tron },
  solana: { assetId: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp/slip44:501', toAddress: testWallets.new.solana },
} as const;
type Name = keyof typeof CHAINS;

let running: Awaited<ReturnType<typeof startWalletMoxels>>;
beforeAll(async () => {
  running = await startWalletMoxels();
}, 120_000);
afterAll(() => running?.stop());

/** Adds a block without the waiting payments. */
const addEmptyBlock = (name: Name) =>
  name === 'tron'
    ? running.control.run('tron', 'addEmptyBlocks', { blocks: 1 })
    : running.control.run('solana', 'skipBlocks', { blocks: 1, areEmpty: true });

it.each(['tron', 'solana'] as const)(
  'makes two equal payments on %s that are approved within one block',
  async (name) => {
    const { client, createAccounts, balancesOf } = running.open(`npm:@nembra/${name}-wallet-moxel`);
    const [own] = (await createAccounts(0, 0)) as [KeyringAccount];
    const readBalance = async () => Number((await balancesOf(own))[CHAINS[name].assetId]?.amount);
    const pay = () => client('confirmSend', { fromAccountId: own.id, amount: '2', ...CHAINS[name] });
    const had = await readBalance();
    running.user.asked.length = 0;
    await running.control.setScenario(name, 'held');
    expect(await pay()).toMatchObject({ status: 'submitted' });
    const second = pay();
    await vi.waitFor(() => expect(running.user.asked).toHaveLength(2), 30_000);
    // The next block comes only after the second payment was approved.
    await wait(700);
    await addEmptyBlock(name);
    expect(await second).toMatchObject({ status: 'submitted' });
    await running.control.setScenario(name, 'normal');
    await vi.waitFor(async () => expect(await readBalance()).toBeLessThan(had - 4), 30_000);
  },
  60_000,
);
