import { type Hex, isSameAddress } from '@nembra/primitives';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, beforeEach, vi } from 'vitest';
import type { PerpsOrderParams } from '../types/records';
import { resetPerpsRestCacheForTests } from '../utils/coalescePerpsRestRequest';
import { formatPerpsFiat, PRICE_RANGES_UNIVERSAL } from '../utils/formatters';
import { HyperLiquidProvider, type HyperLiquidProviderOptions } from './HyperLiquidProvider';
import { PerpsSigningCache } from './PerpsSigningCache';

/** Passed in by the tests, since only they may import it. */
type LocalWorld<Control> = {
  startLocalWorld(): Promise<{ url: string; stop(): Promise<void> }>;
  controlWorld(url: string): Control;
};

type WorldControl = {
  run(backend: never, command: never, input: never): Promise<unknown>;
  setScenario(backend: 'hyperliquid', scenario: 'normal'): Promise<unknown>;
};

/** Starts a local exchange for one test file, with traders who have their own keys. */
export function startExchange<Control extends WorldControl>({ startLocalWorld, controlWorld }: LocalWorld<Control>) {
  let world: { url: string; stop(): Promise<void> };
  let control: Control;
  const open: HyperLiquidProvider[] = [];
  beforeAll(async () => {
    world = await startLocalWorld();
    control = controlWorld(world.url);
  });
  afterAll(() => world.stop());
  beforeEach(() => run('setPrice', { coin: 'ETH', price: 2500 }));
  afterEach(async () => {
    await control.setScenario('hyperliquid', 'normal');
    for (const provider of open.splice(0)) await provider.disconnect();
    resetPerpsRestCacheForTests();
    PerpsSigningCache.clear();
  });
  const run = (command: string, input: object) => control.run('hyperliquid' as never, command as never, input as never);
  const getApiUrls = () => ({
    mainnet: `${world.url}/hyperliquid/mainnet`,
    testnet: `${world.url}/hyperliquid/testnet`,
  });

  /** Creates a provider with two accounts of its own; the first is selected and has 1000 dollars. */
  async function createTrader(options: Partial<HyperLiquidProviderOptions> = {}, dollars = '1000') {
    const keys = [1, 2].map(() => privateKeyToAccount(generatePrivateKey()));
    const [user, other] = keys.map(({ address }) => address) as [Hex, Hex];
    const state = {
      selected: user as Hex | undefined,
      isUnlocked: true,
      isHardware: false,
      onSign: (): unknown => undefined,
    };
    const signers: Hex[] = [];
    const logger = { error: vi.fn() };
    const provider = new HyperLiquidProvider({
      infrastructure: {
        logger,
        debugLogger: { log: () => {} },
        streamManager: { pauseChannel() {}, resumeChannel() {}, clearAllChannels: vi.fn() },
        marketDataFormatters: {
          formatPerpsFiat: (value) => formatPerpsFiat(value, { ranges: PRICE_RANGES_UNIVERSAL }),
          priceRangesUniversal: PRICE_RANGES_UNIVERSAL,
          formatVolume: String,
          formatPercentage: (value) => `${value.toFixed(2)}%`,
        },
      },
      wallet: {
        getSelectedAccount: () => state.selected && { address: state.selected, isHardware: state.isHardware },
        isUnlocked: () => state.isUnlocked,
        async signTypedData(address, typedData) {
          signers.push(address);
          await state.onSign();
          return keys.find((key) => isSameAddress(key.address, address))!.signTypedData(typedData as never);
        },
      },
      apiUrls: getApiUrls(),
      hip3Enabled: true,
      transportConfig: { timeout: 10_000, reconnect: { maxRetries: 5, reconnectionDelay: 20 } },
      ...options,
    });
    open.push(provider);
    if (dollars) await run('credit', { wallet: user, dollars });
    const buy = (params: Partial<PerpsOrderParams> = {}) =>
      provider.placeOrder({ symbol: 'ETH', isBuy: true, size: '0.4', orderType: 'market', ...params });
    return { provider, user, other, state, signers, logger, buy };
  }

  return { run, getApiUrls, createTrader, getControl: () => control };
}
