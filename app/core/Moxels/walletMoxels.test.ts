import { HandlerType } from '@nembra/moxel-utils';
import { type KeyringAccount, ORIGIN_NEMBRA, SolScope } from '@nembra/primitives';
import { type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const CHAINS = {
  solana: {
    moxelId: 'npm:@nembra/solana-wallet-moxel',
    scope: SolScope.Mainnet,
    coin: `${SolScope.Mainnet}/slip44:501`,
    token: `${SolScope.Mainnet}/token:EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGkZwyTDt1v`,
  },
} as const;
type Chain = keyof typeof CHAINS;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let wallet: RunningWallet;
let entropySource: string;
/** What the user is asked, and answers. */
let answer: boolean | 'leave';
const asked: string[] = [];

beforeAll(async () => {
  ({ world, control } = await startAppWorld());
  wallet = await startEngine();
  entropySource = wallet.Engine.context.KeyringController.state.keyrings[0]!.metadata.id;
  const { ApprovalController, MoxelInterfaceController } = wallet.Engine.context;
  wallet.Engine.controllerMessenger.subscribe('ApprovalController:stateChange', () => {
    for (const { id, origin, type } of Object.values(ApprovalController.state.pendingApprovals)) {
      if (!type.startsWith('moxel_dialog') || answer === 'leave') continue;
      asked.push(JSON.stringify(MoxelInterfaceController.getInterface(origin, id).content));
      void MoxelInterfaceController.resolveInterface(origin, id, answer);
    }
  });
}, 120_000);
beforeEach(() => {
  answer = true;
  asked.length = 0;
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world?.stop();
});

const ask = <Result>(chain: Chain, handler: HandlerType, method: string, params: object = {}) =>
  wallet.Engine.context.MoxelController.handleRequest({
    moxelId: CHAINS[chain].moxelId,
    origin: ORIGIN_NEMBRA,
    handler,
    request: { method, params: params as never },
  }) as Promise<Result>;
const keyring = <Result>(chain: Chain, method: string, params?: object) =>
  ask<Result>(chain, HandlerType.OnKeyringRequest, `keyring_${method}`, params);
const client = <Result>(chain: Chain, method: string, params?: object) =>
  ask<Result>(chain, HandlerType.OnClientRequest, method, params);
const createAccounts = (chain: Chain, from: number, to = from) =>
  keyring<KeyringAccount[]>(chain, 'createAccounts', {
    options: { type: 'bip44:derive-index-range', entropySource, range: { from, to } },
  });
const balancesOf = (chain: Chain, { id }: KeyringAccount) =>
  keyring<Record<string, { amount: string }>>(chain, 'getAccountBalances', { id });

it('moves', async () => {
  const [own, second] = await createAccounts('solana', 0, 1);
  expect(own!.address).toBe(testWallets.funded.solana);
  const { coin, token } = CHAINS.solana;
  console.info(await balancesOf('solana', own!));
  const send = (params: object) =>
    client<object>('solana', 'confirmSend', { fromAccountId: own!.id, toAddress: second!.address, ...params });
  console.info(await send({ assetId: coin, amount: '1.5' }), asked);
  console.info(await send({ assetId: token, amount: '12.34' }), asked);
  await vi.waitFor(async () => console.info(await balancesOf('solana', second!)));
  await new Promise((r) => setTimeout(r, 1000));
  console.info(await balancesOf('solana', second!), await balancesOf('solana', own!));
  console.info(
    JSON.stringify(
      await keyring('solana', 'listAccountTransactions', { id: own!.id, pagination: { limit: 5 } }),
      null,
      1,
    ),
  );
}, 60_000);
