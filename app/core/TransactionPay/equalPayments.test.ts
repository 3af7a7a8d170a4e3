import { FeatureId } from '@nembra/bridge-controller';
import { type Hex, toHex, ZERO_ADDRESS } from '@nembra/primitives';
import { type connectToChain, polymarketContracts, stablecoins, testWallets, tokens } from 'local-world';
import { encodeFunctionData, erc20Abi, parseEther } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { tokenPayment } from '~/test/startEngine';
import { type Payer, startPayer } from '~/test/startPayer';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const to: Hex = '0x00000000000000000000000000000000000face2';
const { arbitrumUsdc, usdc } = stablecoins;
const { pusd, usdce } = polymarketContracts;
const dollar = tokens.dollar.address;
const FIFTY = 50_000_000n;

type Chain = ReturnType<typeof connectToChain>;
let stopWorld: () => Promise<void>;
let [chain, arbitrum, monad, polygon]: Chain[] = [];
let payer: Payer;

beforeAll(async () => {
  const { world, chains } = await startAppWorld(1, 42161, 143, 137);
  stopWorld = () => world.stop();
  [chain, arbitrum, monad, polygon] = chains;
  payer = await startPayer();
}, 240_000);
afterAll(async () => {
  await payer?.stop();
  await stopWorld();
});

const balanceOf = (of: Chain | undefined, token: Hex, owner: Hex) =>
  token === ZERO_ADDRESS
    ? of!.getBalance({ address: owner })
    : of!.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });

const payFrom = async (token: Hex) => {
  const id = await payer.addDeposit({ to, token: arbitrumUsdc.address, units: FIFTY });
  await payer.payWith(id, token);
  return id;
};

type Payment = {
  what: string;
  hasCoins?: boolean;
  unit: bigint;
  ask(): Promise<string>;
  read(): Promise<bigint>;
};
const payments: Payment[] = [
  {
    what: 'coins',
    unit: 7n,
    ask: () => payer.add({ from, to, value: toHex(7) }),
    read: () => balanceOf(chain, ZERO_ADDRESS, to),
  },
  {
    what: 'a token',
    unit: FIFTY,
    ask: () => payer.add(tokenPayment({ from, token: dollar, to, units: FIFTY })),
    read: () => balanceOf(chain, dollar, to),
  },
  {
    what: 'a token, with the fee in that token',
    hasCoins: false,
    unit: FIFTY,
    ask: async () => {
      const id = await payer.add(tokenPayment({ from, token: dollar, to, units: FIFTY }));
      await vi.waitFor(() => expect(payer.read(id)?.selectedGasFeeToken).toBe(dollar), 10_000);
      return id;
    },
    read: () => balanceOf(chain, dollar, to),
  },
  {
    what: 'coins without a fee',
    unit: parseEther('1'),
    ask: async () => {
      await monad!.setBalance({ address: from, value: parseEther('9') });
      const networkClientId = payer.NetworkController.findNetworkClientIdByChainId(toHex(143));
      const id = await payer.add({ from, to, value: toHex(parseEther('1')) }, { networkClientId });
      await vi.waitFor(() => expect(payer.read(id)?.isGasFeeSponsored).toBe(true), 10_000);
      return id;
    },
    read: () => balanceOf(monad, ZERO_ADDRESS, to),
  },
  {
    what: 'dollars on another chain, with coins',
    unit: FIFTY,
    ask: () => payFrom(ZERO_ADDRESS),
    read: () => balanceOf(arbitrum, arbitrumUsdc.address, to),
  },
  {
    what: 'dollars on another chain, which a service brings from an account without coins',
    hasCoins: false,
    unit: FIFTY,
    ask: () => payFrom(tokens.coin.address),
    read: () => balanceOf(arbitrum, arbitrumUsdc.address, to),
  },
  {
    what: 'dollars out of predictions',
    unit: FIFTY,
    ask: async () => {
      const { address } = await payer.PredictController.getAccountState();
      await polygon!.setBalance({ address: from, value: parseEther('5') });
      await polygon!.mint({ token: pusd, to: address, amount: FIFTY });
      const { transactionId } = await payer.PredictController.prepareWithdraw();
      const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [from, FIFTY] });
      const { updateEditableParams } = await import('~/util/transaction-controller');
      await updateEditableParams(transactionId, { data, updateType: false });
      return transactionId;
    },
    read: () => balanceOf(polygon, usdce, from),
  },
];

it.each(payments)(
  'makes equal payments of $what as often as they are approved, in a row and at once',
  async ({ ask, hasCoins = true, read, unit }) => {
    await chain!.setBalance({ address: from, value: hasCoins ? parseEther('9') : 0n });
    const had = await read();
    const ids = [];
    for (const _payment of [1, 2]) {
      const id = await ask();
      await payer.approve(id);
      ids.push(id);
    }
    const together = [await ask(), await ask()];
    await Promise.all(together.map((id) => payer.approve(id)));
    for (const id of [...ids, ...together]) await payer.settle(id, { status: 'confirmed' });
    // Providers may deliver a little more than was asked for.
    expect(((await read()) - had) / unit).toBe(4n);
  },
);

it('makes equal swaps as often as they are submitted', async () => {
  await chain!.setBalance({ address: from, value: parseEther('9') });
  await chain!.mint({ token: usdc.address, to: from, amount: 2n * FIFTY });
  const had = await balanceOf(chain, usdc.address, from);
  const { BridgeController, BridgeStatusController } = payer;
  for (const _swap of [1, 2]) {
    const request = {
      srcChainId: '0x1',
      destChainId: '0x1',
      srcTokenAddress: usdc.address,
      destTokenAddress: ZERO_ADDRESS,
      srcTokenAmount: String(FIFTY),
      walletAddress: from,
      slippage: 1,
    } as const;
    await BridgeController.updateBridgeQuoteRequestParams(request, { feature_id: FeatureId.UNIFIED_SWAP_BRIDGE });
    await vi.waitFor(() => expect(BridgeController.state.quotesLoadingStatus).toBe('fetched'), 30_000);
    await BridgeStatusController.submitTx(from, BridgeController.state.quotes[0]!, false);
  }
  await vi.waitFor(async () => expect(had - (await balanceOf(chain, usdc.address, from))).toBe(2n * FIFTY), 30_000);
});
