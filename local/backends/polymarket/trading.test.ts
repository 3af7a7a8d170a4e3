import { RelayClient } from '@polymarket/builder-relayer-client';
import { AssetType, ClobClient, OrderType, Side, SignatureTypeV2 } from '@polymarket/clob-client-v2';
import { type Address, createWalletClient, encodeFunctionData, erc20Abi, http, maxUint256 } from 'viem';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import { polygon } from 'viem/chains';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { connectToChain, controlWorld, type LocalWorld, startLocalWorld } from '../..';
import { POLYGON, polymarketContracts } from '../../chain/polymarketContracts';
import { outcomeTokensAbi } from './abis';
import type { GammaEvent } from './describeEvent';

const { pusd, outcomeTokens, exchange, negRiskExchange } = polymarketContracts;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
beforeAll(async () => {
  // Both clients tell the console what they do.
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  world = await startLocalWorld();
  control = controlWorld(world.url);
  chain = connectToChain({ worldUrl: world.url, chainId: POLYGON });
  await control.setBlocks({ chainId: POLYGON, blocks: 'instant' });
}, 120_000);
afterAll(() => world.stop());

async function createTrader() {
  const account = privateKeyToAccount(generatePrivateKey());
  const localPolygon = { ...polygon, rpcUrls: { default: { http: [`${world.url}/chains/${POLYGON}`] } } };
  const signer = createWalletClient({ account, chain: localPolygon, transport: http() });
  const relayer = new RelayClient(`${world.url}/polymarket/relayer`, POLYGON, signer, undefined, undefined, {
    chain: localPolygon,
  });
  const wallet = (await relayer.deriveDepositWalletAddress()) as Address;
  const options = { host: `${world.url}/polymarket/clob`, chain: POLYGON, signer };
  const creds = await new ClobClient(options).createOrDeriveApiKey();
  const clob = new ClobClient({
    ...options,
    creds,
    signatureType: SignatureTypeV2.POLY_1271,
    funderAddress: wallet,
  });
  return { account, signer, relayer, wallet, clob };
}

async function waitFor(relayer: RelayClient, id: string) {
  await vi.waitFor(async () => expect((await relayer.getTransaction(id))[0]?.state).toBe('STATE_CONFIRMED'), {
    timeout: 10_000,
    interval: 100,
  });
}

async function createFundedTrader(dollars: bigint) {
  const trader = await createTrader();
  const { relayer, wallet, clob } = trader;
  await waitFor(relayer, (await relayer.deployDepositWallet()).transactionID);
  await chain.mint({ token: pusd, to: wallet, amount: dollars * 1_000_000n });
  const approvals = [exchange, negRiskExchange].flatMap((spender) => [
    {
      target: pusd,
      value: '0',
      data: encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, maxUint256] }),
    },
    {
      target: outcomeTokens,
      value: '0',
      data: encodeFunctionData({ abi: outcomeTokensAbi, functionName: 'setApprovalForAll', args: [spender, true] }),
    },
  ]);
  const deadline = String(Math.floor(Date.now() / 1000) + 600);
  await waitFor(relayer, (await relayer.executeDepositWalletBatch(approvals, wallet, deadline)).transactionID);
  await clob.updateBalanceAllowance({ asset_type: AssetType.COLLATERAL });
  return trader;
}

async function readTokens(eventId: string): Promise<string[]> {
  const event = (await (await fetch(`${world.url}/polymarket/gamma/events/${eventId}`)).json()) as GammaEvent;
  return JSON.parse(event.markets[0]!.clobTokenIds);
}
const moneyOf = (wallet: Address) =>
  chain.readContract({ address: pusd, abi: erc20Abi, functionName: 'balanceOf', args: [wallet] });

describe('the venue’s own clients', () => {
  it.each([
    { kind: 'a plain market', event: '20001' },
    { kind: 'one of many outcomes', event: '20004' },
  ])('buy and sell in $kind from a deposit wallet', async ({ event }) => {
    const { clob, wallet } = await createFundedTrader(100n);
    const [yes = ''] = await readTokens(event);
    await control.run('polymarket', 'setPrice', { market: yes, price: 0.49 });

    const trade = (side: Side, amount: number) =>
      clob.createAndPostMarketOrder({ tokenID: yes, amount, side, orderType: OrderType.FOK });
    const bought = await trade(Side.BUY, 10);
    expect(bought).toMatchObject({ status: 'matched', makingAmount: '10', takingAmount: '20' });
    expect(await moneyOf(wallet)).toBe(90_000_000n);

    const sold = await trade(Side.SELL, 20);
    expect(sold).toMatchObject({ status: 'matched', makingAmount: '20', takingAmount: '9.6' });
    expect(await moneyOf(wallet)).toBe(99_600_000n);
  });
});
