import { setTimeout as wait } from 'node:timers/promises';
import { AccountCreationType } from '@nembra/keyring-controller';
import type { ConfirmSendAnswer, KeyringTransaction } from '@nembra/keyring-records';
import { HandlerType } from '@nembra/moxel-utils';
import {
  BtcScope,
  formatChainIdToDec,
  type KeyringAccount,
  ORIGIN_NEMBRA,
  requestClearedError,
  SolScope,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import { ed25519 } from '@noble/curves/ed25519';
import { utf8ToBytes } from '@noble/hashes/utils';
import { base58 } from '@scure/base';
import type { Instruction, TransactionSigner } from '@solana/kit';
import { type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { setCompletedOnboarding } from '~/actions/onboarding';
import { ReduxService } from '~/core/redux/ReduxService';
import { simulatedPhone } from '~/platform/simulated-phone';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';
import { BitcoinWalletMoxelSender, SolanaWalletMoxelSender } from './walletMoxels';

const CHAINS = {
  solana: {
    moxelId: 'npm:@nembra/solana-wallet-moxel',
    coin: `${SolScope.Mainnet}/slip44:501`,
    token: `${SolScope.Mainnet}/token:EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v`,
    submission: 'sendTransaction',
    other: testWallets.new.solana,
  },
  bitcoin: {
    moxelId: 'npm:@nembra/bitcoin-wallet-moxel',
    coin: `${BtcScope.Mainnet}/slip44:0`,
    token: undefined,
    submission: '020000',
    other: testWallets.new.bitcoin,
  },
} as const;
type Chain = keyof typeof CHAINS;
const chains = Object.keys(CHAINS) as Chain[];

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let wallet: RunningWallet;
let entropySource: string;
const accounts = {} as Record<Chain, KeyringAccount[]>;
/** The questions that the user saw, and the user's answer to all of them. */
let answer: boolean | 'leave';
const asked: string[] = [];
/** The reported statuses of each transaction, in order. */
const told: Record<string, string[]> = {};

beforeAll(async () => {
  ({ world, control } = await startAppWorld());
  wallet = await startEngine();
  ReduxService.store.dispatch(setCompletedOnboarding(true));
  const { ApprovalController, KeyringController, MoxelInterfaceController } = wallet.Engine.context;
  const messenger = wallet.Engine.controllerMessenger;
  entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  messenger.subscribe('ApprovalController:stateChange', () => {
    for (const { id, origin, type } of Object.values(ApprovalController.state.pendingApprovals)) {
      if (!type.startsWith('moxel_dialog') || answer === 'leave') continue;
      asked.push(JSON.stringify(MoxelInterfaceController.getInterface(origin, id).content));
      void MoxelInterfaceController.resolveInterface(origin, id, answer);
    }
  });
  messenger.subscribe('MoxelAccountService:accountTransactionsUpdated', ({ transactions }) => {
    for (const { id, status } of Object.values(transactions).flat() as KeyringTransaction[]) {
      told[id] ??= [];
      const known = told[id];
      if (known.at(-1) !== status) known.push(status);
    }
  });
  for (const chain of chains) {
    const { moxelId } = CHAINS[chain];
    await messenger.call('MoxelAccountService:ensureReady', moxelId);
    accounts[chain] = await addAccounts(chain, { from: 0, to: 1 });
  }
}, 180_000);

/** Adds accounts to the wallet, which then gets the Moxel's reports on them. */
function addAccounts(chain: Chain, range: { from: number; to: number }): Promise<KeyringAccount[]> {
  const filter = (keyring: object) => (keyring as { moxelId?: string }).moxelId === CHAINS[chain].moxelId;
  const type = AccountCreationType.Bip44DeriveIndexRange;
  const add = wallet.Engine.context.KeyringController.withKeyringV2({ filter }, ({ keyring }) =>
    keyring.createAccounts({ type, entropySource, range }),
  );
  return add as Promise<KeyringAccount[]>;
}

beforeEach(() => {
  answer = true;
  asked.length = 0;
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world?.stop();
});

const ask = <Result>(chain: Chain, handler: HandlerType, method: string, params: object = {}, origin = ORIGIN_NEMBRA) =>
  wallet.Engine.context.MoxelController.handleRequest({
    moxelId: CHAINS[chain].moxelId,
    origin,
    handler,
    request: { method, params: params as never },
  }) as Promise<Result>;
const senders = { solana: new SolanaWalletMoxelSender(), bitcoin: new BitcoinWalletMoxelSender() };
const keyring = <Result>(chain: Chain, method: string, params = {}) =>
  senders[chain].send({ method: `keyring_${method}`, params }) as Promise<Result>;
const client = <Result>(chain: Chain, method: string, params?: object) =>
  ask<Result>(chain, HandlerType.OnClientRequest, method, params);
const send = (chain: Chain, order: object, from = 0) =>
  client<ConfirmSendAnswer>(chain, 'confirmSend', {
    fromAccountId: accounts[chain][from]!.id,
    toAddress: accounts[chain][1 - from]!.address,
    assetId: CHAINS[chain].coin,
    amount: '0',
    ...order,
  });
const amountOf = async (chain: Chain, index: number, asset: string = CHAINS[chain].coin) => {
  const { id } = accounts[chain][index]!;
  const balances = await keyring<Record<string, { amount: string }>>(chain, 'getAccountBalances', { id });
  return balances[asset]?.amount ?? '0';
};
const historyOf = async (chain: Chain, index = 0) => {
  const { id } = accounts[chain][index]!;
  const page = { id, pagination: { limit: 10 } };
  return (await keyring<{ data: KeyringTransaction[] }>(chain, 'listAccountTransactions', page)).data;
};
const settle = (id: string) => vi.waitFor(() => expect(told[id]?.at(-1)).toBe('confirmed'), 30_000);
/** The amount in the smallest unit. */
const units = (text: string) => BigInt(text.replace('.', '') || 0);

it('derives the same addresses as other wallets, and the same ids each time', async () => {
  const { KeyringController } = wallet.Engine.context;
  const { mnemonicPhraseToBytes } = await import('@nembra/keyring-controller');
  const mnemonic = mnemonicPhraseToBytes(testWallets.blocked.recoveryPhrase);
  const { id } = await KeyringController.addNewKeyring('HD Key Tree', { mnemonic, numberOfAccounts: 1 });
  const options = { type: 'bip44:derive-index', entropySource: id, groupIndex: 0 };
  for (const chain of chains) {
    const [account] = await keyring<KeyringAccount[]>(chain, 'createAccounts', { options });
    expect(account!.address).toBe(testWallets.blocked[chain]);
    const unused = { options: { ...options, type: 'bip44:discover', groupIndex: 3 } };
    expect(await keyring(chain, 'createAccounts', unused)).toEqual([]);
    // If the Moxel's state is lost, it still serves the wallet's accounts.
    const { MoxelController } = wallet.Engine.context;
    await MoxelController.stopMoxel(CHAINS[chain].moxelId);
    await MoxelController.clearMoxelState(CHAINS[chain].moxelId, false);
    expect(await keyring(chain, 'getAccount', { id: account!.id })).toEqual(account);
    expect(await keyring(chain, 'getAccount', { id: accounts[chain][1]!.id })).toEqual(accounts[chain][1]);
  }
});

it.each(chains)('sends money on %s exactly, and follows it to its end', async (chain) => {
  const { coin, token } = CHAINS[chain];
  const before = await amountOf(chain, 0);
  const first = await send(chain, { amount: '0.1' });
  expect(first).toEqual({ status: 'submitted', transactionId: expect.any(String) });
  // The second payment spends other coins, or the change of the first one.
  const second = await send(chain, { amount: '0.2' });
  const ids = [first, second].map((sent) => (sent as { transactionId: string }).transactionId);
  for (const id of ids) {
    await settle(id);
    expect(told[id]![0]).toBe('submitted');
  }
  expect(asked[0]).toContain(accounts[chain][1]!.address);
  expect(asked[0]).toMatch(/"0\.1 (SOL|BTC)"/);
  expect(await amountOf(chain, 1)).toBe('0.3');
  const history = (await historyOf(chain)).filter(({ id }) => ids.includes(id));
  const fees = history.map(({ fees }) => Number(fees[0]!.asset.amount)).reduce((sum, fee) => sum + fee, 0);
  expect(Number(await amountOf(chain, 0))).toBeCloseTo(Number(before) - 0.3 - fees, 9);

  if (token) {
    const coins = Number(await amountOf(chain, 0));
    const sent = (await send(chain, { assetId: token, amount: '12.34' })) as { transactionId: string };
    await settle(sent.transactionId);
    // On Solana, the fee contains the deposit for the recipient's token account.
    const paid = (await historyOf(chain)).find(({ id }) => id === sent.transactionId)!.fees[0]!.asset.amount;
    expect(Number(await amountOf(chain, 0))).toBeCloseTo(coins - Number(paid), 9);
    expect([await amountOf(chain, 0, token), await amountOf(chain, 1, token)]).toEqual(['487.66', '12.34']);
  }
  const all = (await send(chain, { isMax: true }, 1)) as { transactionId: string };
  await settle(all.transactionId);
  expect(await amountOf(chain, 1)).toBe('0');
  expect((await historyOf(chain, 1))[0]).toMatchObject({
    type: 'send',
    status: 'confirmed',
    chain: coin.split('/')[0],
  });
});

it.each(chains)('pays once on %s when the answer of the node is lost, or the Moxel ends', async (chain) => {
  const { moxelId, submission } = CHAINS[chain];
  const before = await amountOf(chain, 1);
  await control.setScenario(chain, 'answer-lost', { only: submission });
  const lost = (await send(chain, { amount: '0.01' })) as { transactionId: string };
  await control.setScenario(chain, 'down', { only: submission });
  const reference = `stuck on ${chain}`;
  const stuck = (await send(chain, { amount: '0.02', reference })) as { transactionId: string };
  expect((await historyOf(chain))[0]).toMatchObject({ id: stuck.transactionId, status: 'submitted' });
  await wallet.Engine.context.MoxelController.stopMoxel(moxelId);
  await control.setScenario(chain, 'normal');
  const find = (name: string) => client(chain, 'findSent', { accountId: accounts[chain][0]!.id, reference: name });
  expect(await find(reference)).toEqual({ transactionId: stuck.transactionId });
  expect(await find('other')).toEqual({ transactionId: null });
  // After the answer "never sent", the user may pay again, so this reference must not be sent any more.
  expect(await send(chain, { amount: '0.02', reference: 'other' })).toMatchObject({ status: 'refused' });
  await settle(lost.transactionId);
  await settle(stuck.transactionId);
  expect(units(await amountOf(chain, 1)) - units(before)).not.toBe(0n);
  expect(Number(await amountOf(chain, 1)) - Number(before)).toBeCloseTo(0.03, 9);
});

it.each([
  { chain: 'solana', order: { toAddress: testWallets.new.bitcoin, amount: '1' }, code: 'invalid-address' },
  {
    chain: 'solana',
    order: { toAddress: CHAINS.solana.token.split(':').at(-1), amount: '1' },
    code: 'invalid-address',
  },
  { chain: 'solana', order: { amount: '0.0000000001' }, code: 'too-many-decimals' },
  { chain: 'solana', order: { amount: '1000' }, code: 'insufficient-balance' },
  { chain: 'solana', order: { toAddress: testWallets.blocked.solana, amount: '0.0001' }, code: 'too-small' },
  { chain: 'bitcoin', order: { toAddress: testWallets.new.solana, amount: '0.1' }, code: 'invalid-address' },
  {
    chain: 'bitcoin',
    order: { toAddress: `${testWallets.new.bitcoin.slice(0, -1)}q`, amount: '0.1' },
    code: 'invalid-address',
  },
  { chain: 'bitcoin', order: { amount: '0.00000100' }, code: 'too-small' },
  { chain: 'bitcoin', order: { amount: '9' }, code: 'insufficient-balance' },
] as const)('refuses on $chain before anything is signed: $code', async ({ chain, order, code }) => {
  expect(await send(chain, order)).toEqual({ status: 'refused', errors: [{ code, message: expect.any(String) }] });
  expect(asked).toEqual([]);
});

it('calls a payment failed only once the chain can no longer take it', async () => {
  const before = await amountOf('solana', 1);
  await control.setScenario('solana', 'held');
  const { transactionId } = (await send('solana', { amount: '0.3' })) as { transactionId: string };
  await wait(5_000);
  expect(told[transactionId]).toEqual(['submitted']);
  await control.run('solana', 'skipBlocks', { blocks: 200 });
  await control.setScenario('solana', 'normal');
  await vi.waitFor(() => expect(told[transactionId]).toEqual(['submitted', 'failed']), 30_000);
  expect(await amountOf('solana', 1)).toBe(before);
});

/** Returns an unsigned transaction of the bridge service that pays one coin. */
async function quoteTrade(): Promise<string> {
  await control.setScenario('bridge', 'held');
  const query = new URLSearchParams({
    walletAddress: accounts.solana[0]!.address,
    destWalletAddress: testWallets.funded.addresses[0],
    srcChainId: `${formatChainIdToDec(SolScope.Mainnet)}`,
    destChainId: '1',
    srcTokenAddress: ZERO_ADDRESS,
    destTokenAddress: ZERO_ADDRESS,
    srcTokenAmount: '1000000000',
  });
  const [{ trade }] = await (await fetch(`${world.url}/bridge/getQuote?${query}`)).json();
  return trade;
}

it("shows no quote to Solana whose decimals differ from the token's", async () => {
  const ask = () =>
    wallet.Engine.context.BridgeController.fetchQuotes({
      walletAddress: testWallets.funded.addresses[0],
      destWalletAddress: accounts.solana[0]!.address,
      srcChainId: '0x1',
      destChainId: SolScope.Mainnet,
      srcTokenAddress: ZERO_ADDRESS,
      destTokenAddress: CHAINS.solana.token.split('token:')[1]!,
      srcTokenAmount: '1000000000000000000',
    });
  await control.setScenario('bridge', 'normal');
  expect(await ask()).not.toEqual([]);
  await control.setScenario('bridge', 'false-decimals');
  expect(await ask()).toEqual([]);
});

it("signs a service's trade only when it takes no more than the user agreed to", async () => {
  const [own] = accounts.solana;
  const { coin } = CHAINS.solana;
  const transaction = await quoteTrade();
  const params = { transaction, accountId: own!.id, scope: SolScope.Mainnet };
  expect(await client('solana', 'computeFee', params)).toEqual([
    { type: 'base', asset: { fungible: true, type: coin, unit: 'SOL', amount: '0.000005' } },
  ]);
  const before = await amountOf('solana', 0);
  const sign = (agreed: object, fee = '0.000005') =>
    client<object>('solana', 'signAndSendTransaction', { ...params, options: { agreed, fee } });
  await expect(sign({ [coin]: '900000000' })).rejects.toThrow('Nothing was signed');
  await expect(sign({ [coin]: '1000000000' }, '0.000002')).rejects.toThrow('far higher than was shown');
  const { transactionId } = (await sign({ [coin]: '1000000000' })) as { transactionId: string };
  await settle(transactionId);
  expect(Number(await amountOf('solana', 0))).toBeCloseTo(Number(before) - 1.000005, 9);
  expect(asked).toEqual([]);
});

it("shows a site's request as its bytes say, and signs no transaction as a message", async () => {
  const [own] = accounts.solana;
  const request = (method: string, params: object) =>
    keyring<{ result: { signature: string } }>('solana', 'submitRequest', {
      id: crypto.randomUUID(),
      scope: SolScope.Mainnet,
      account: own!.id,
      origin: 'https://harbor.example',
      request: { method, params },
    });
  const { result } = await request('signMessage', { message: btoa('Hello, harbor') });
  expect(asked[0]).toContain('Hello, harbor');
  expect(asked[0]).toContain('https://harbor.example');
  const signature = base58.decode(result.signature);
  expect(ed25519.verify(signature, utf8ToBytes('Hello, harbor'), base58.decode(own!.address))).toBe(true);
  await expect(request('signIn', { domain: 'bank.example' })).rejects.toThrow('another');
  await request('signIn', { domain: 'login.harbor.example' });
  expect(asked[1]).toContain('This signs you in at login.harbor.example');
  answer = false;
  const long = `${'Welcome back. '.repeat(500)}Pay the thief`;
  await expect(request('signMessage', { message: btoa(long) })).rejects.toMatchObject({ code: 4001 });
  // Each piece of text has at most 4,000 characters when it is drawn.
  expect(Math.max(...asked[2]!.split('"').map(({ length }) => length))).toBeLessThanOrEqual(4_000);
  expect(asked[2]).toContain('Pay the thief');
  const signIn = (site: string) => `${site} wants you to sign in with your Solana account:\n${own!.address}`;
  for (const text of [
    signIn('bank.example'),
    signIn('bank.example at app.harbor.example'),
    `rewards,${own!.address},1767225600`,
  ]) {
    await expect(request('signMessage', { message: btoa(text) })).rejects.toThrow('sign in to another');
  }
  await expect(request('signMessage', { message: btoa(signIn('app.harbor.example')) })).rejects.toMatchObject({
    code: 4001,
  });
  expect(asked.at(-1)).toContain('This signs you in at app.harbor.example');
  // The bytes of a payment, sent as a text message.
  const message = Buffer.from(await quoteTrade(), 'base64')
    .subarray(65)
    .toString('base64');
  await expect(request('signMessage', { message })).rejects.toThrow('not signed');
  expect(asked).toHaveLength(4);
});

type Tools = typeof import('@solana/kit') &
  typeof import('@solana-program/token') &
  typeof import('@solana-program/system');

type Written = Instruction | Instruction[];

/** Writes a transaction of the first account as a site or a service would. */
async function writeTransaction(
  build: (owner: TransactionSigner, tools: Tools) => Written | Promise<Written>,
): Promise<string> {
  const kit = await import('@solana/kit');
  const tools = { ...kit, ...(await import('@solana-program/token')), ...(await import('@solana-program/system')) };
  const owner = kit.createNoopSigner(kit.address(accounts.solana[0]!.address));
  const instructions = [await build(owner, tools)].flat();
  const body = JSON.stringify({ jsonrpc: '2.0', id: 1, method: 'getLatestBlockhash', params: [] });
  const headers = { 'content-type': 'application/json' };
  const answered = await (await fetch(`${world.url}/solana`, { method: 'POST', body, headers })).json();
  const message = kit.pipe(
    kit.createTransactionMessage({ version: 0 }),
    (empty) => kit.setTransactionMessageFeePayer(owner.address, empty),
    (paid) => kit.setTransactionMessageLifetimeUsingBlockhash(answered.result.value, paid),
    (timed) => kit.appendTransactionMessageInstructions(instructions, timed),
  );
  return kit.getBase64EncodedWireTransaction(kit.compileTransaction(message));
}

const askAsSite = (method: string, transaction: string) =>
  keyring<{ result: { signature: string } }>('solana', 'submitRequest', {
    id: crypto.randomUUID(),
    scope: SolScope.Mainnet,
    account: accounts.solana[0]!.id,
    origin: 'https://harbor.example',
    request: { method, params: { transaction } },
  });

const findTokens = async (
  owner: TransactionSigner,
  { findAssociatedTokenPda, TOKEN_PROGRAM_ADDRESS, address }: Tools,
) => {
  const mint = address(CHAINS.solana.token.split('token:')[1]!);
  return (await findAssociatedTokenPda({ owner: owner.address, mint, tokenProgram: TOKEN_PROGRAM_ADDRESS }))[0];
};
const approve = (amount: bigint) =>
  writeTransaction(async (owner, tools) => {
    const delegate = tools.address(testWallets.blocked.solana);
    return tools.getApproveInstruction({ source: await findTokens(owner, tools), delegate, owner, amount });
  });
const handTokensOver = () =>
  writeTransaction(async (owner, tools) =>
    tools.getSetAuthorityInstruction({
      owned: await findTokens(owner, tools),
      owner,
      authorityType: tools.AuthorityType.AccountOwner,
      newAuthority: tools.address(testWallets.blocked.solana),
    }),
  );

it.each([
  { what: 'lends tokens', write: () => approve(5n), warning: 'spend your tokens' },
  { what: 'hands tokens over', write: handTokensOver, warning: 'token accounts over' },
  {
    what: 'hands the account over',
    write: () =>
      writeTransaction((owner, tools) =>
        tools.getAssignInstruction({ account: owner, programAddress: tools.TOKEN_PROGRAM_ADDRESS }),
      ),
    warning: 'hands your account over',
  },
  {
    what: 'lets somebody else withdraw all coins',
    write: () =>
      writeTransaction((owner, tools) => [
        tools.getAllocateInstruction({ newAccount: owner, space: 80 }),
        tools.getInitializeNonceAccountInstruction({
          nonceAccount: owner.address,
          nonceAuthority: tools.address(testWallets.blocked.solana),
        }),
      ]),
    warning: 'hands your account over',
  },
])('warns of a transaction that $what', async ({ write, warning }) => {
  const transaction = await write();
  answer = false;
  await expect(askAsSite('signTransaction', transaction)).rejects.toMatchObject({ code: 4001 });
  expect(asked[0]).toContain(warning);
  expect(asked[0]).not.toContain('Could take');
  // A trade is signed without a question, so this one is refused.
  const trade = { transaction, accountId: accounts.solana[0]!.id, scope: SolScope.Mainnet, options: { agreed: {} } };
  await expect(client('solana', 'signAndSendTransaction', trade)).rejects.toThrow('Nothing was signed');
});

it('shows what an unknown program could take, whatever it does in the simulation', async () => {
  const transaction = await writeTransaction(async (owner, tools) => ({
    programAddress: tools.address(testWallets.blocked.solana),
    accounts: [
      { address: owner.address, role: tools.AccountRole.READONLY_SIGNER },
      { address: await findTokens(owner, tools), role: tools.AccountRole.WRITABLE },
    ],
  }));
  answer = false;
  await expect(askAsSite('signTransaction', transaction)).rejects.toMatchObject({ code: 4001 });
  expect(asked[0]).toMatch(/Could take at most.*\d SOL, [\d.,]+ USDC/);
  expect(asked[0]).toContain('such as deposits or collectibles');
});

it('shows who gets the coins that are held in a token account', async () => {
  const amount = units(await amountOf('solana', 0, CHAINS.solana.token).then((text) => Number(text).toFixed(6)));
  const transaction = await writeTransaction(async (owner, tools) => {
    const account = await findTokens(owner, tools);
    const mint = tools.address(CHAINS.solana.token.split('token:')[1]!);
    return [
      tools.getBurnInstruction({ account, mint, authority: owner, amount }),
      tools.getCloseAccountInstruction({ account, destination: tools.address(testWallets.blocked.solana), owner }),
    ];
  });
  answer = false;
  await expect(askAsSite('signTransaction', transaction)).rejects.toMatchObject({ code: 4001 });
  expect(asked[0]).toMatch(/"0\.00[12]\d+ SOL"/);
});

it('shows a token that the transaction itself creates', async () => {
  const transaction = await writeTransaction(async (owner, tools) => {
    const [seed, programAddress] = ['new', tools.TOKEN_PROGRAM_ADDRESS];
    const mint = await tools.createAddressWithSeed({ baseAddress: owner.address, seed, programAddress });
    const [ata] = await tools.findAssociatedTokenPda({ owner: owner.address, mint, tokenProgram: programAddress });
    const place = { payer: owner, newAccount: mint, base: owner.address, seed, space: 82, programAddress };
    return [
      tools.getCreateAccountWithSeedInstruction({ ...place, amount: 1_461_600 }),
      tools.getInitializeMint2Instruction({ mint, decimals: 2, mintAuthority: owner.address }),
      tools.getCreateAssociatedTokenIdempotentInstruction({ payer: owner, ata, owner: owner.address, mint }),
      tools.getMintToInstruction({ mint, token: ata, mintAuthority: owner, amount: 730 }),
    ];
  });
  answer = false;
  await expect(askAsSite('signTransaction', transaction)).rejects.toMatchObject({ code: 4001 });
  expect(asked[0]).toMatch(/"7\.3 \w{32,44}"/);
  expect(asked[0]).toContain('Not verified');
});

it('lists a collectible that another account has sent', async () => {
  const transaction = await writeTransaction(async (payer, tools) => {
    const [seed, programAddress] = ['single', tools.TOKEN_PROGRAM_ADDRESS];
    const owner = tools.address(accounts.solana[1]!.address);
    const mint = await tools.createAddressWithSeed({ baseAddress: payer.address, seed, programAddress });
    const [ata] = await tools.findAssociatedTokenPda({ owner, mint, tokenProgram: programAddress });
    const place = { payer, newAccount: mint, base: payer.address, seed, space: 82, programAddress };
    return [
      tools.getCreateAccountWithSeedInstruction({ ...place, amount: 1_461_600 }),
      tools.getInitializeMint2Instruction({ mint, decimals: 0, mintAuthority: payer.address }),
      tools.getCreateAssociatedTokenIdempotentInstruction({ payer, ata, owner, mint }),
      tools.getMintToInstruction({ mint, token: ata, mintAuthority: payer, amount: 1 }),
    ];
  });
  const { result } = await askAsSite('signAndSendTransaction', transaction);
  await settle(result.signature);
  expect((await historyOf('solana', 1)).map(({ id }) => id)).toContain(result.signature);
});

it('recognises a token in a list that is too long for one request to the node', async () => {
  const { token } = CHAINS.solana;
  const sent = Array.from({ length: 100 }, (_, index) => base58.encode(new Uint8Array(32).fill(index + 1)));
  const assets = [...sent.map((mint) => `${SolScope.Mainnet}/token:${mint}`), token];
  const handler = HandlerType.OnAssetsLookup;
  const answer = await ask<{ assets: Record<string, object> }>('solana', handler, handler, { assets });
  expect(answer.assets[token]).toMatchObject({ symbol: 'USDC' });
});

it('warns when a delegate that may spend a few tokens asks for more', async () => {
  const { result } = await askAsSite('signAndSendTransaction', await approve(5n));
  await settle(result.signature);
  answer = false;
  await expect(askAsSite('signTransaction', await approve(5_000_000n))).rejects.toMatchObject({ code: 4001 });
  expect(asked.at(-1)).toContain('spend your tokens');
});

it('signs nothing for a site whose transaction does something else by the time the user agrees', async () => {
  const { ApprovalController, MoxelInterfaceController } = wallet.Engine.context;
  const coins = BigInt(Math.floor(Number(await amountOf('solana', 0)))) + 2n;
  const transaction = await writeTransaction((source, tools) =>
    tools.getTransferSolInstruction({
      source,
      destination: tools.address(testWallets.blocked.solana),
      amount: coins * 1_000_000_000n,
    }),
  );
  answer = 'leave';
  const asking = askAsSite('signTransaction', transaction);
  await vi.waitFor(() => expect(Object.keys(ApprovalController.state.pendingApprovals)).toHaveLength(1), 30_000);
  const [question] = Object.values(ApprovalController.state.pendingApprovals);
  const { content } = MoxelInterfaceController.getInterface(question!.origin, question!.id);
  // With the signature, the site could add the missing coins itself and then take everything.
  expect(JSON.stringify(content)).toMatch(/Could take at most.*\d SOL/);
  // The payment was too large before and took nothing. With these coins it can be made.
  await control.run('solana', 'fund', { address: accounts.solana[0]!.address, coins: '5', dollars: '0' });
  await wait(1_000);
  void MoxelInterfaceController.resolveInterface(question!.origin, question!.id, true);
  await expect(asking).rejects.toThrow('Nothing was signed');
});

it("compares a service's Bitcoin trade with what the user agreed to, lost coins included", async () => {
  const { Transaction, NETWORK, Address, OutScript } = await import('@scure/btc-signer');
  const own = accounts.bitcoin[0]!;
  const script = OutScript.encode(Address(NETWORK).decode(own.address));
  const coins = await (await fetch(`${world.url}/bitcoin/address/${own.address}/utxo`)).json();
  const coin = coins.sort((a: { value: number }, b: { value: number }) => b.value - a.value)[0];
  const write = ({ paid, burnt = 0n, fee = 1_000n }: { paid: bigint; burnt?: bigint; fee?: bigint }) => {
    const transaction = new Transaction({ allowUnknownOutputs: true });
    const amount = BigInt(coin.value);
    transaction.addInput({ txid: coin.txid, index: coin.vout, witnessUtxo: { script, amount } });
    transaction.addOutputAddress(accounts.bitcoin[1]!.address, paid, NETWORK);
    transaction.addOutput({ script: Uint8Array.of(0x6a, 2, 0x68, 0x69), amount: burnt });
    transaction.addOutputAddress(own.address, amount - paid - burnt - fee, NETWORK);
    return Buffer.from(transaction.toPSBT()).toString('base64');
  };
  const trade = (transaction: string) =>
    client<{ transactionId: string }>('bitcoin', 'signAndSendTransaction', {
      transaction,
      accountId: own.id,
      scope: BtcScope.Mainnet,
      options: { agreed: { [CHAINS.bitcoin.coin]: '100000' }, fee: '0.00001' },
    });
  await expect(trade(write({ paid: 100_001n }))).rejects.toThrow('Nothing was signed');
  await expect(trade(write({ paid: 100_000n, burnt: 50_000n }))).rejects.toThrow('Nothing was signed');
  await expect(trade(write({ paid: 100_000n, fee: 50_000n }))).rejects.toThrow('far higher than was shown');
  const before = Number(await amountOf('bitcoin', 1));
  const { transactionId } = await trade(write({ paid: 100_000n }));
  await settle(transactionId);
  expect(Number(await amountOf('bitcoin', 1)) - before).toBeCloseTo(0.001, 9);
  expect(asked).toEqual([]);
});

it('pays the right fee for hundreds of inputs, and does not spend the dust that strangers sent', async () => {
  const options = { type: 'bip44:derive-index', entropySource, groupIndex: 7 };
  const [own] = await keyring<KeyringAccount[]>('bitcoin', 'createAccounts', { options });
  const fund = (coins: string) => control.run('bitcoin', 'fund', { address: own!.address, coins });
  for (let count = 0; count < 500; count += 1) await Promise.all([fund('0.0001'), fund('0.00000546')]);
  const params = { fromAccountId: own!.id, toAddress: accounts.bitcoin[1]!.address, assetId: CHAINS.bitcoin.coin };
  for (const order of [{ amount: '0.03' }, { amount: '0', isMax: true }]) {
    const sent = await client<{ transactionId: string }>('bitcoin', 'confirmSend', { ...params, ...order });
    const { fee, weight } = await (await fetch(`${world.url}/bitcoin/tx/${sent.transactionId}`)).json();
    // The network asks for 8.2 satoshis per byte.
    expect((4 * fee) / weight).toBeGreaterThan(8.2);
    expect((4 * fee) / weight).toBeLessThan(9.2);
  }
  const left = await keyring<Record<string, { amount: string }>>('bitcoin', 'getAccountBalances', { id: own!.id });
  expect(left[CHAINS.bitcoin.coin]!.amount).toBe('0.00273');
  const spendable = { accountId: own!.id, assetId: CHAINS.bitcoin.coin };
  expect(await client('bitcoin', 'getSpendable', spendable)).toEqual({ amount: '0' });
});

it('offers no payment that would lose most of a coin, which the node lists with a tenth of its value', async () => {
  await control.setScenario('bitcoin', 'belittling');
  const answered = await send('bitcoin', { amount: '0.001' });
  await control.setScenario('bitcoin', 'normal');
  expect(answered).toMatchObject({ status: 'refused' });
  expect(asked).toEqual([]);
});

it.each([
  { tag: 'de-DE', amount: '"0,01 BTC"' },
  { tag: 'de-CH', amount: '"0.01 BTC"' },
])("asks in the app's language and number format: $tag", async ({ tag, amount }) => {
  const { setLocale } = await import('~/locales/i18n');
  await setLocale(tag);
  answer = false;
  expect(await send('bitcoin', { amount: '0.01' })).toEqual({ status: 'declined' });
  for (const text of ['"Du sendest"', amount, '"Netzwerkgebühr"']) expect(asked[0]).toContain(text);
  await setLocale('en');
});

it("lists fifty payments among five hundred strangers' transactions on Solana, and nothing else", async () => {
  const options = { type: 'bip44:derive-index', entropySource, groupIndex: 7 };
  const [own] = await keyring<KeyringAccount[]>('solana', 'createAccounts', { options });
  const { id, address } = own!;
  const paid: string[] = [];
  for (let count = 1; count <= 50; count += 1) {
    const coins = `0.${count + 10}`;
    paid.unshift(coins.replace(/0$/, ''));
    await control.run('solana', 'fund', { address, coins, dollars: '0' });
    await control.run('solana', 'mention', { address, times: 10 });
  }
  const found: string[] = [];
  for (let next: string | null | undefined; next !== null; ) {
    const pagination = { limit: 10, ...(next && { next }) };
    const page = await keyring<{ data: KeyringTransaction[]; next: string | null }>(
      'solana',
      'listAccountTransactions',
      {
        id,
        pagination,
      },
    );
    found.push(...page.data.map(({ type, to }) => `${type} ${to[0]?.asset?.amount}`));
    ({ next } = page);
  }
  expect(found).toEqual(paid.map((coins) => `receive ${coins}`));
});

it("shows every balance and payment on Solana beside fifty strangers' tokens", async () => {
  const { id, address } = (await addAccounts('solana', { from: 8, to: 8 }))[0]!;
  const pay = (dollars: string) => control.run('solana', 'fund', { address, coins: '0', dollars });
  await pay('1');
  await control.run('solana', 'giveTokens', { address, times: 50 });
  // These payments name only the token account, which is one of many.
  for (const dollars of ['2', '3']) await pay(dollars);
  const readBalances = () => keyring<Record<string, { amount: string }>>('solana', 'getAccountBalances', { id });
  const balances = await readBalances();
  expect(balances[CHAINS.solana.token]!.amount).toBe('6');
  expect(Object.keys(balances)).toHaveLength(52);
  const page = { id, pagination: { limit: 10 } };
  const { data } = await keyring<{ data: KeyringTransaction[] }>('solana', 'listAccountTransactions', page);
  expect(data.map(({ to }) => to[0]?.asset?.amount)).toEqual(['3', '2', ...Array(8).fill('1')]);
  // With more token accounts than are read for a page, the one that has received something comes first.
  await control.run('solana', 'giveTokens', { address, times: 150 });
  await readBalances();
  const received: (string | undefined)[] = [];
  wallet.Engine.controllerMessenger.subscribe('MoxelAccountService:accountTransactionsUpdated', ({ transactions }) => {
    for (const { to } of (transactions[id] ?? []) as KeyringTransaction[]) received.push(to[0]?.asset?.amount);
  });
  await pay('4');
  await readBalances();
  await vi.waitFor(() => expect(received).toContain('4'), 30_000);
});

it('never sends a payment that could not be stored', async () => {
  simulatedPhone.set({ isFileStorageFailing: true });
  const answered = await send('bitcoin', { amount: '0.01' });
  simulatedPhone.set({ isFileStorageFailing: false });
  expect(answered).toMatchObject({ status: 'refused' });
  // The next run reads the stored payments, and sends all that the chain doesn't know.
  await wallet.Engine.context.MoxelController.stopMoxel(CHAINS.bitcoin.moxelId);
  expect((await historyOf('bitcoin')).filter(({ status }) => status === 'submitted')).toEqual([]);
});

it('sends no tokens to an address that has given away its token account', async () => {
  const { result } = await askAsSite('signAndSendTransaction', await handTokensOver());
  await settle(result.signature);
  const answered = await send('solana', { assetId: CHAINS.solana.token, amount: '1' }, 1);
  expect(answered).toMatchObject({ status: 'refused', errors: [{ code: 'recipient-cannot-receive' }] });
});

it('signs the text for rewards without a question, and no other text', async () => {
  const sign = (chain: Chain, text: string) =>
    client<{ signature: string }>(chain, 'signRewardsMessage', {
      accountId: accounts[chain][0]!.id,
      message: btoa(text),
    });
  const [solana, bitcoin] = [accounts.solana[0]!.address, accounts.bitcoin[0]!.address];
  const text = `rewards,${solana},1767225600`;
  const { signature } = await sign('solana', text);
  expect(ed25519.verify(base58.decode(signature), utf8ToBytes(text), base58.decode(solana))).toBe(true);
  expect((await sign('bitcoin', `rewards,${bitcoin},1767225600`)).signature).toMatch(/^(27|28|29|2a)[0-9a-f]{128}$/);
  for (const other of [`rewards,${bitcoin},1767225600`, `${text}\nand all else`, 'Hello']) {
    await expect(sign('solana', other)).rejects.toThrow('not signed');
  }
  expect(asked).toEqual([]);
});

it.each([
  { when: 'over the question', isAgreed: false },
  { when: 'just after the user has agreed', isAgreed: true },
])('signs nothing once the wallet was locked $when', async ({ isAgreed }) => {
  const { ApprovalController, KeyringController, MoxelInterfaceController } = wallet.Engine.context;
  answer = 'leave';
  const history = (await historyOf('solana')).length;
  const sending = send('solana', { amount: '0.5' });
  await vi.waitFor(() => expect(Object.keys(ApprovalController.state.pendingApprovals)).toHaveLength(1), 30_000);
  const [question] = Object.values(ApprovalController.state.pendingApprovals);
  if (isAgreed) void MoxelInterfaceController.resolveInterface(question!.origin, question!.id, true);
  await KeyringController.setLocked();
  ApprovalController.clearRequests(requestClearedError());
  await KeyringController.submitPassword(testWallets.funded.password);
  expect(await sending).toMatchObject({
    status: 'refused',
    errors: [{ message: expect.stringContaining('locked') }],
  });
  expect(await historyOf('solana')).toHaveLength(history);
});
