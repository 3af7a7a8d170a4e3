import { type KeyringAccount, SolScope, ZERO_ADDRESS } from '@nembra/primitives';
import { Account, Asset, Networks, Operation, TransactionBuilder } from '@stellar/stellar-base';
import { type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { TronWeb } from 'tronweb';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';

const CHAINS = {
  tron: { assetId: 'tron:728126428/slip44:195', to: testWallets.new.tron },
  solana: { assetId: `${SolScope.Mainnet}/slip44:501`, to: testWallets.new.solana },
} as const;
type Name = keyof typeof CHAINS;
type Phone = Awaited<ReturnType<typeof start>>;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
/** Both phones have the same phrase. */
let phones: [Phone, Phone];

/** Starts a phone whose screens know the accounts on all chains. */
async function start() {
  const { startMoxelPhone } = await import('~/test/startWalletMoxels');
  const phone = await startMoxelPhone();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  const { bringMoxelAccountsUpToDate } = await import('~/core/MoxelAccounts');
  const { AccountsController, ClientController, MultichainAccountService } = phone.wallet.Engine.context;
  ClientController.setUiOpen(true);
  await accountTreeInitService.initializeAccountTree();
  await MultichainAccountService.init();
  await bringMoxelAccountsUpToDate();
  const listed = () => AccountsController.listMultichainAccounts().filter(({ metadata }) => metadata.moxel);
  await vi.waitFor(() => expect(listed()).toHaveLength(4), 30_000);
  return phone;
}

beforeAll(async () => {
  ({ world, control } = await startAppWorld());
  const first = await start();
  vi.resetModules();
  phones = [first, await start()];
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

const DOLLAR = `${SolScope.Mainnet}/token:EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGkZwyTDt1v`;

it.each([
  { sold: 'coins', assetId: CHAINS.solana.assetId, amount: 0.5, decimals: 9, pair: [ZERO_ADDRESS, DOLLAR] },
  { sold: 'tokens', assetId: DOLLAR, amount: 20, decimals: 6, pair: [DOLLAR, ZERO_ADDRESS] },
])(
  'sells $sold on Solana once when two phones have the same swap open, and again when the user insists',
  async ({ assetId, amount, decimals, pair: [srcTokenAddress, destTokenAddress] }) => {
    const { balancesOf, createAccounts } = phones[0].open('npm:@nembra/solana-wallet-moxel');
    const own = (await createAccounts(0, 0))[0]!;
    const readBalance = async () => Number((await balancesOf(own))[assetId]?.amount);
    const had = await readBalance();
    const expectSold = (times: number) =>
      vi.waitFor(async () => expect(Math.round((had - (await readBalance())) / amount)).toBe(times), 30_000);
    const ask = async ({ wallet }: Phone) => {
      const [quote] = await wallet.Engine.context.BridgeController.fetchQuotes({
        walletAddress: own.address,
        destWalletAddress: own.address,
        srcChainId: SolScope.Mainnet,
        destChainId: SolScope.Mainnet,
        srcTokenAddress: srcTokenAddress!,
        destTokenAddress: destTokenAddress!,
        srcTokenAmount: String(amount * 10 ** decimals),
      });
      return quote!;
    };
    const press = ({ wallet }: Phone, quote: Awaited<ReturnType<typeof ask>>) =>
      wallet.Engine.context.BridgeStatusController.submitTx(own.address, quote, false);

    const [first, second] = [await ask(phones[0]), await ask(phones[1])];
    await press(phones[0], first);
    await expectSold(1);
    await expect(press(phones[1], second)).rejects.toMatchObject({ name: 'NoLongerDueError', code: 'doubtful' });
    await expectSold(1);
    await press(phones[1], await ask(phones[1]));
    await expectSold(2);
    // The phone's own trades are never taken for those of another one.
    await press(phones[1], await ask(phones[1]));
    await expectSold(3);
  },
  90_000,
);

/** Unsigned trades of a service, each of which gives the same amount of coins. */
const TRADES = {
  tron: {
    coin: CHAINS.tron.assetId,
    given: 7_000_000,
    decimals: 6,
    async write({ address }: KeyringAccount) {
      const { transactionBuilder } = new TronWeb({ fullHost: `${world.url}/tron` });
      return (await transactionBuilder.sendTrx(CHAINS.tron.to, 7_000_000, address)).raw_data_hex;
    },
  },
  stellar: {
    coin: 'stellar:pubnet/slip44:148',
    given: 70_000_000,
    decimals: 7,
    async write({ address }: KeyringAccount) {
      const { sequence } = await (await fetch(`${world.url}/stellar/accounts/${address}`)).json();
      const issuer = 'GA5ZSEJYB37JRC5AVCIA5MOP4RHTM335X2KGX3IHOJAPP5RE34K4KZVN';
      const swap = { sendAsset: Asset.native(), sendAmount: '7', destination: address, destMin: '1' };
      return new TransactionBuilder(new Account(address, sequence), { fee: '100', networkPassphrase: Networks.PUBLIC })
        .setTimeout(60)
        .addOperation(Operation.pathPaymentStrictSend({ ...swap, destAsset: new Asset('USDC', issuer) }))
        .build()
        .toXDR();
    },
  },
  bitcoin: {
    coin: 'bip122:000000000019d6689c085ae165831e93/slip44:0',
    given: 70_000,
    decimals: 8,
    async write({ address }: KeyringAccount) {
      const { Address, NETWORK, OutScript, Transaction } = await import('@scure/btc-signer');
      const coins = await (await fetch(`${world.url}/bitcoin/address/${address}/utxo`)).json();
      const { txid, value, vout } = coins.sort((a: { value: number }, b: { value: number }) => b.value - a.value)[0];
      const transaction = new Transaction();
      const script = OutScript.encode(Address(NETWORK).decode(address));
      transaction.addInput({ txid, index: vout, witnessUtxo: { script, amount: BigInt(value) } });
      transaction.addOutputAddress(testWallets.new.bitcoin, 70_000n, NETWORK);
      transaction.addOutputAddress(address, BigInt(value) - 71_000n, NETWORK);
      return Buffer.from(transaction.toPSBT()).toString('base64');
    },
  },
};

it.each(['tron', 'stellar', 'bitcoin'] as const)(
  "does not repeat another phone's trade on %s, unless the user has been told of it",
  async (name) => {
    const { coin, decimals, given, write } = TRADES[name];
    const chains = phones.map(({ open }) => open(`npm:@nembra/${name}-wallet-moxel`));
    const own = (await chains[0]!.createAccounts(0, 0))[0]!;
    const readBalance = async () => Number((await chains[0]!.balancesOf(own))[coin]?.amount) * 10 ** decimals;
    const had = await readBalance();
    const expectSold = (times: number) =>
      vi.waitFor(async () => expect(Math.floor((had - (await readBalance())) / given)).toBe(times), 30_000);
    const sell = async (phone: 0 | 1, since: number) => {
      const options = { agreed: { [coin]: String(given) }, since };
      return chains[phone]!.client('signAndSendTransaction', {
        transaction: await write(own),
        accountId: own.id,
        options,
      });
    };
    const asked = Date.now();
    expect(await sell(0, asked)).toHaveProperty('transactionId');
    await expectSold(1);
    expect(await sell(1, asked)).toEqual({ isDoubtful: true });
    expect(await sell(1, asked)).toHaveProperty('transactionId');
    await expectSold(2);
  },
  90_000,
);

it('stakes and unstakes once on Tron when two phones have the same question open', async () => {
  const [first, second] = phones.map(({ open }) => open('npm:@nembra/tron-wallet-moxel'));
  const own = (await first!.createAccounts(1, 1))[0]!;
  await control.run('tron', 'fund', { address: own.address, coins: '500', dollars: '0' });
  const stake = { accountId: own.id, resource: 'energy', witness: TronWeb.address.fromHex(`41${'a1'.repeat(20)}`) };
  const expectStaked = (amount: string) =>
    vi.waitFor(async () => {
      const balances = await first!.balancesOf(own);
      expect(balances['tron:728126428/slip44:195-staked-for-energy']?.amount).toBe(amount);
    }, 30_000);
  for (const [method, amount, left] of [
    ['stakeTrx', '40', '40'],
    ['unstakeTrx', '10', '30'],
  ] as const) {
    phones[1].user.whileReading = async () => {
      expect(await first!.client(method, { ...stake, amount })).toMatchObject({ status: 'submitted' });
      await expectStaked(left);
    };
    const refusal = { status: 'refused', errors: [{ message: expect.stringContaining('already been done') }] };
    expect(await second!.client(method, { ...stake, amount })).toMatchObject(refusal);
    phones[1].user.whileReading = undefined;
    await expectStaked(left);
  }
  expect(await second!.client('unstakeTrx', { ...stake, amount: '10' })).toMatchObject({ status: 'submitted' });
  await expectStaked('20');
}, 90_000);
