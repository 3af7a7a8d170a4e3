import { wait } from '@nembra/controller-host';
import { type KeyringAccount, SolScope, ZERO_ADDRESS } from '@nembra/primitives';
import { testWallets } from 'local-world';
import { TronWeb } from 'tronweb';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startWalletMoxels } from '~/test/startWalletMoxels';

const CHAINS = {
  tron: { assetId: 'tron:728126428/slip44:195', toAddress: testWallets.new.tron },
  solana: { assetId: `${SolScope.Mainnet}/slip44:501`, toAddress: testWallets.new.solana },
  stellar: { assetId: 'stellar:pubnet/slip44:148', toAddress: testWallets.new.stellar },
} as const;
type Name = keyof typeof CHAINS;

let running: Awaited<ReturnType<typeof startWalletMoxels>>;
beforeAll(async () => {
  running = await startWalletMoxels();
  // The first payment to a new account would cost more than the others.
  await running.control.run('tron', 'fund', { address: CHAINS.tron.toAddress, coins: '1', dollars: '0' });
});
beforeEach(() => {
  running.user.asked.length = 0;
});
afterAll(() => running?.stop());

/** The wallet's first account on a chain, and how many whole `coins` have left it since. */
async function open(name: Name) {
  const { client, createAccounts, balancesOf, keyring } = running.open(`npm:@nembra/${name}-wallet-moxel`);
  const [own] = (await createAccounts(0, 0)) as [KeyringAccount];
  const readBalance = async () => Number((await balancesOf(own))[CHAINS[name].assetId]?.amount);
  const had = await readBalance();
  const expectSpent = (coins: number) =>
    vi.waitFor(async () => expect(Math.floor(had - (await readBalance()))).toBe(coins), 30_000);
  const pay = () => client('confirmSend', { fromAccountId: own.id, amount: '2', ...CHAINS[name] });
  return { client, keyring, balancesOf, own, pay, expectSpent };
}

/** Adds a block without the waiting payments. */
const addEmptyBlock = (name: Name) =>
  name === 'tron'
    ? running.control.run('tron', 'addEmptyBlocks', { blocks: 1 })
    : running.control.run('solana', 'skipBlocks', { blocks: 1, areEmpty: true });

it.each(['tron', 'solana'] as const)(
  'makes three equal payments on %s that are approved within one block, two of them at once',
  async (name) => {
    const { pay, expectSpent } = await open(name);
    await running.control.setScenario(name, 'held');
    const answers = [await pay()];
    const others = Promise.all([pay(), pay()]).then((others) => answers.push(...others));
    await vi.waitFor(() => expect(running.user.asked).toHaveLength(3), 30_000);
    while (answers.length < 3) {
      await wait(700);
      await addEmptyBlock(name);
    }
    await others;
    expect(answers).toEqual(Array(3).fill(expect.objectContaining({ status: 'submitted' })));
    await running.control.setScenario(name, 'normal');
    await expectSpent(6);
  },
);

it('makes an equal payment on Stellar while the one before it waits for its turn', async () => {
  const { pay, expectSpent } = await open('stellar');
  await running.control.setScenario('stellar', 'held');
  const answers = [await pay(), await pay()];
  await running.control.setScenario('stellar', 'normal');
  // The network has the first payment, and gets the second one again in a moment.
  await expectSpent(2);
  answers.push(await pay());
  expect(answers).toEqual(Array(3).fill(expect.objectContaining({ status: 'submitted' })));
  await expectSpent(6);
});

it('answers a site that repeats a transaction on Solana, which others have signed too, with its signature', async () => {
  const { keyring, own, expectSpent } = await open('solana');
  const kit = await import('@solana/kit');
  const { getTransferSolInstruction } = await import('@solana-program/system');
  const body = JSON.stringify({ jsonrpc: '2.0', id: 1, method: 'getLatestBlockhash', params: [] });
  const init = { method: 'POST', body, headers: { 'content-type': 'application/json' } };
  const { result } = await (await fetch(`${process.env.EXPO_PUBLIC_LOCAL_WORLD}/solana`, init)).json();
  const [source, other] = [kit.createNoopSigner(kit.address(own.address)), await kit.generateKeyPairSigner()];
  const destination = kit.address(CHAINS.solana.toAddress);
  const message = kit.pipe(
    kit.createTransactionMessage({ version: 0 }),
    (empty) => kit.setTransactionMessageFeePayer(source.address, empty),
    (paid) => kit.setTransactionMessageLifetimeUsingBlockhash(result.value, paid),
    (timed) =>
      kit.appendTransactionMessageInstructions(
        [
          getTransferSolInstruction({ source, destination, amount: 3_000_000_000n }),
          getTransferSolInstruction({ source: other, destination, amount: 0n }),
        ],
        timed,
      ),
  );
  const signed = await kit.partiallySignTransactionMessageWithSigners(message);
  const ask = () =>
    keyring<{ result: { signature: string } }>('submitRequest', {
      id: crypto.randomUUID(),
      scope: SolScope.Mainnet,
      account: own.id,
      origin: 'https://harbor.example',
      request: {
        method: 'signAndSendTransaction',
        params: { transaction: kit.getBase64EncodedWireTransaction(signed) },
      },
    });
  const first = await ask();
  expect(await ask()).toEqual(first);
  await expectSpent(3);
  expect(await ask()).toEqual(first);
  await expectSpent(3);
});

it('says on Solana that the second of two equal payments was not sent if no new block comes', async () => {
  const { pay, expectSpent } = await open('solana');
  await running.control.setScenario('solana', 'held');
  expect(await pay()).toMatchObject({ status: 'submitted' });
  const refusal = { status: 'refused', errors: [{ message: expect.stringContaining('This one was not') }] };
  expect(await pay()).toMatchObject(refusal);
  await running.control.setScenario('solana', 'normal');
  await expectSpent(2);
});

it('makes equal trades and stakes on Tron as often as they are asked for, also at once', async () => {
  const { client, balancesOf, own, expectSpent } = await open('tron');
  const { transactionBuilder } = new TronWeb({ fullHost: `${process.env.EXPO_PUBLIC_LOCAL_WORLD}/tron` });
  const { assetId, toAddress } = CHAINS.tron;
  const { raw_data_hex: transaction } = await transactionBuilder.sendTrx(toAddress, 7_000_000, own.address);
  const trade = { transaction, accountId: own.id, options: { agreed: { [assetId]: '7000000' } } };
  const sell = () => client('signAndSendTransaction', trade);
  await Promise.all([sell(), sell()]);
  await sell();
  await expectSpent(21);
  const witness = TronWeb.address.fromHex(`41${'a1'.repeat(20)}`);
  const stake = () => client('stakeTrx', { accountId: own.id, resource: 'energy', witness, amount: '40' });
  const submitted = { status: 'submitted' };
  expect(await Promise.all([stake(), stake()])).toMatchObject([submitted, submitted]);
  expect(await stake()).toMatchObject(submitted);
  const staked = 'tron:728126428/slip44:195-staked-for-energy';
  await vi.waitFor(async () => expect((await balancesOf(own))[staked]?.amount).toBe('120'), 30_000);
});

it('makes equal swaps on Solana as often as they are asked for, also at once', async () => {
  const { own, expectSpent } = await open('solana');
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  const { bringMoxelAccountsUpToDate } = await import('~/core/MoxelAccounts');
  const { BridgeController, BridgeStatusController, MultichainAccountService } = running.wallet.Engine.context;
  await accountTreeInitService.initializeAccountTree();
  await MultichainAccountService.init();
  await bringMoxelAccountsUpToDate();
  const ask = async () => {
    const [quote] = await BridgeController.fetchQuotes({
      walletAddress: own.address,
      destWalletAddress: own.address,
      srcChainId: SolScope.Mainnet,
      destChainId: SolScope.Mainnet,
      srcTokenAddress: ZERO_ADDRESS,
      destTokenAddress: 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v',
      srcTokenAmount: '1000000000',
    });
    return quote!;
  };
  const press = async (quote: Awaited<ReturnType<typeof ask>>) =>
    BridgeStatusController.submitTx(own.address, quote, false);
  await Promise.all([await ask(), await ask()].map(press));
  await press(await ask());
  await expectSpent(3);
});
