import { isYoungerThan } from '@nembra/controller-host';
import type { InfoClient } from '@nktkas/hyperliquid';
import { HIP3_FEE_CONFIG } from '../constants/hyperLiquidConfig';
import { BASIS_POINTS_DIVISOR, PERFORMANCE_CONFIG, PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsFeeParams, PerpsLiquidationPriceParams, PerpsMaintenanceMarginParams } from '../types/provider';
import type { DecimalText, PerpsFeeResolution, PerpsFeeResult } from '../types/records';
import { toPlainText } from '../utils/decimals';
import { ensureError } from '../utils/errors';
import { parseAssetName } from './adapters';
import type { HyperLiquidMarkets } from './HyperLiquidMarkets';
import type { HyperLiquidWalletService } from './HyperLiquidWalletService';
import type { Reports } from './reports';
import { getDiscountedBuilderFee, type PerpsBuilders } from './TradingSetup';

const FEE_CACHE_MS = 300_000;

type Rates = { takerRate: number; makerRate: number; timestamp: number };

type Options = {
  markets: HyperLiquidMarkets;
  wallet: HyperLiquidWalletService;
  builders: PerpsBuilders;
  reports: Reports;
  getInfo(): Promise<InfoClient>;
  isTestnet(): boolean;
};

/** Calculates fees, leverage limits and liquidation prices. */
export class HyperLiquidFees {
  readonly #options: Options;
  readonly #reports: Reports;
  readonly #feeCache = new Map<string, Rates>();
  readonly #maxLeverageCache = new Map<string, { value: number; timestamp: number }>();
  #userFeeDiscountBips: number | undefined;

  constructor(options: Options) {
    this.#options = options;
    this.#reports = options.reports;
  }

  get discountBips(): number | undefined {
    return this.#userFeeDiscountBips;
  }

  setUserFeeDiscount(discountBips: number | undefined): void {
    this.#userFeeDiscountBips = discountBips;
    const discountPercentage = discountBips && discountBips / 100;
    const data = { discountBips, discountPercentage, isActive: discountBips !== undefined };
    this.#reports.log('HyperLiquid: Fee discount context updated', data);
  }

  setUserFeeResolution(resolution: PerpsFeeResolution | undefined): void {
    this.#userFeeDiscountBips = resolution?.discountBips;
    this.#reports.log('HyperLiquid: Fee resolution context updated', { ...resolution, isActive: Boolean(resolution) });
  }

  clearFeeCache(userAddress?: string): void {
    if (userAddress) this.#feeCache.delete(userAddress.toLowerCase());
    else this.#feeCache.clear();
    this.#reports.log(userAddress ? 'Cleared fee cache for user' : 'Cleared all fee cache');
  }

  clear(): void {
    this.#feeCache.clear();
    this.#maxLeverageCache.clear();
  }

  async calculateFees({ orderType, isMaker = false, amount, symbol }: PerpsFeeParams): Promise<PerpsFeeResult> {
    const { takerRate, makerRate } = await this.#readRates();
    const { dex: dexName, name: assetSymbol } = parseAssetName(symbol);
    const multiplier = dexName ? await this.#calculateHip3FeeMultiplier({ dexName, assetSymbol }) : 1;
    const protocolFeeRate = (orderType === 'limit' && isMaker ? makerRate : takerRate) * multiplier;
    const hasBuilder = this.#options.builders[this.#options.isTestnet() ? 'testnet' : 'mainnet'] !== undefined;
    const nembraFeeRate = hasBuilder
      ? getDiscountedBuilderFee(this.#userFeeDiscountBips) / (BASIS_POINTS_DIVISOR * 10)
      : 0;
    const feeRate = protocolFeeRate + nembraFeeRate;
    const dollars = Number(amount);
    if (amount === undefined || !Number.isFinite(dollars)) return { feeRate, protocolFeeRate, nembraFeeRate };
    return {
      feeRate,
      feeAmount: dollars * feeRate,
      protocolFeeRate,
      protocolFeeAmount: dollars * protocolFeeRate,
      nembraFeeRate,
      nembraFeeAmount: dollars * nembraFeeRate,
    };
  }

  async #readRates(): Promise<Rates> {
    const user = await this.#options.wallet.getUserAddressWithDefault();
    const cached = this.#feeCache.get(user);
    if (cached && isYoungerThan(FEE_CACHE_MS, cached.timestamp)) return cached;
    const info = await this.#options.getInfo();
    const { userCrossRate, userAddRate } = await info.userFees({ user });
    const rates = { takerRate: Number(userCrossRate), makerRate: Number(userAddRate), timestamp: Date.now() };
    this.#feeCache.set(user, rates);
    return rates;
  }

  /** The factor by which a HIP-3 market's fees exceed those of the main DEX. */
  async #calculateHip3FeeMultiplier({
    dexName,
    assetSymbol,
  }: {
    dexName: string;
    assetSymbol: string;
  }): Promise<number> {
    const { markets } = this.#options;
    const { DefaultDeployerFeeScale, GrowthModeScale } = HIP3_FEE_CONFIG;
    try {
      const dex = (await markets.getCachedPerpDexs()).find((entry) => entry?.name === dexName);
      const parsed = Number.parseFloat(dex?.deployerFeeScale ?? '');
      const scale = Number.isNaN(parsed) ? DefaultDeployerFeeScale : parsed;
      const { universe } = await markets.getCachedMeta({ dexName });
      const isGrowing = universe.find(({ name }) => name === `${dexName}:${assetSymbol}`)?.growthMode === 'enabled';
      const multiplier = (scale < 1 ? scale + 1 : scale * 2) * (isGrowing ? GrowthModeScale : 1);
      this.#reports.log('HIP-3 Dynamic Fee Calculation', { dexName, assetSymbol, scale, isGrowing, multiplier });
      return multiplier;
    } catch (error) {
      const data = { dexName, assetSymbol, error: ensureError(error).message };
      this.#reports.log('HIP-3 Fee Calculation Failed, using fallback', data);
      return DefaultDeployerFeeScale * 2;
    }
  }

  /** Never rejects: a market with an unknown limit gets a low one. */
  async getMaxLeverage(asset: string): Promise<number> {
    const timestamp = Date.now();
    const cached = this.#maxLeverageCache.get(asset);
    if (cached && isYoungerThan(PERFORMANCE_CONFIG.MaxLeverageCacheDurationMs, cached.timestamp)) return cached.value;
    try {
      const { universe } = await this.#options.markets.getCachedMeta({ dexName: parseAssetName(asset).dex });
      const value = universe.find(({ name }) => name === asset)?.maxLeverage;
      if (value !== undefined) {
        this.#maxLeverageCache.set(asset, { value, timestamp });
        return value;
      }
      this.#reports.log(`Asset ${asset} not found in universe, using default max leverage`);
    } catch (error) {
      this.#reports.error(error, 'getMaxLeverage', { asset });
    }
    return PERPS_CONSTANTS.DefaultMaxLeverage;
  }

  /** For a position with isolated margin. The app's screens have a formula of their own, and do not call this one. */
  async calculateLiquidationPrice({
    entryPrice,
    leverage,
    direction,
    asset,
  }: PerpsLiquidationPriceParams): Promise<DecimalText> {
    const isAmount = (value: number) => Number.isFinite(value) && value > 0;
    if (!isAmount(entryPrice) || !isAmount(leverage)) return '0.00';
    const maxLeverage = asset ? await this.getMaxLeverage(asset) : PERPS_CONSTANTS.DefaultMaxLeverage;
    const maintenanceRate = 1 / (2 * maxLeverage);
    if (1 / leverage < maintenanceRate) {
      throw new Error(`Invalid leverage: ${leverage}x exceeds maximum allowed leverage of ${2 * maxLeverage}x`);
    }
    const side = direction === 'long' ? 1 : -1;
    const left = 1 - maintenanceRate * side;
    const price = entryPrice - (side * (1 / leverage - maintenanceRate) * entryPrice) / left;
    return toPlainText(Math.max(0, price));
  }

  async calculateMaintenanceMargin({ asset, positionSize, price }: PerpsMaintenanceMarginParams): Promise<number> {
    return (Math.abs(positionSize) * price) / (2 * (await this.getMaxLeverage(asset)));
  }
}
