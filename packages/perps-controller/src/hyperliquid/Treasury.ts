import type { ExchangeClient } from '@nktkas/hyperliquid';
import { BigNumber } from 'bignumber.js';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { HIP3_MARGIN_CONFIG, HYPERLIQUID_WITHDRAWAL_MINUTES, USDC_DECIMALS } from '../constants/hyperLiquidConfig';
import type {
  DecimalText,
  PerpsDexTransferParams,
  PerpsNetwork,
  PerpsPosition,
  PerpsWithdrawParams,
  PerpsWithdrawResult,
} from '../types/records';
import { ensureError, perpsError } from '../utils/errors';
import { hyperLiquidModeFoldsSpot } from './accountModes';
import { adaptAccountStateFromSDK } from './adapters';
import type { HyperLiquidAccounts } from './HyperLiquidAccounts';
import { type HyperLiquidMarkets, ofDex } from './HyperLiquidMarkets';
import type { Trader } from './HyperLiquidSession';
import type { HyperLiquidSubscriptionService } from './HyperLiquidSubscriptionService';
import type { Reports } from './reports';
import { sendOnce, UnknownOutcomeError } from './sendOnce';

/** The exchange accepts nonces up to a day ahead, so a phone's clock may be that fast. */
const CLOCK_TOLERANCE_MS = 26 * 3_600_000;

/** Dollars moved for an order. '' is the main DEX. */
export type CollateralTransfer = { amount: DecimalText; sourceDex: string };

type FundedOrder = {
  /** Null is the main DEX. */
  dexName: string | null;
  symbol: string;
  orderPrice: number;
  /** The market price for a market order, whose own price includes the slippage. */
  fillPrice?: number;
  positionSize: number;
  leverage: number | undefined;
  isBuy: boolean;
};

/** The margin to have on a DEX for an order, followed by lower amounts that the exchange may accept as well. */
export type RequiredMargin = readonly [full: BigNumber, ...less: BigNumber[]];

type Options = {
  markets: HyperLiquidMarkets;
  accounts: HyperLiquidAccounts;
  feeds: HyperLiquidSubscriptionService;
  reports: Reports;
};

/** Moves dollars between the DEXs of a user, and out of the exchange. */
export class Treasury {
  readonly #options: Options;
  readonly #reports: Reports;
  /** Users for whom the exchange moves money between DEXs itself, according to its error message. */
  readonly #dexAbstractionUsers = new Set<string>();
  readonly #tokens = new Map<PerpsNetwork, string>();

  constructor(options: Options) {
    this.#options = options;
    this.#reports = options.reports;
  }

  /** Throws unless the money was moved. */
  async transferBetweenDexs(
    trader: Trader,
    { sourceDex, destinationDex, amount }: PerpsDexTransferParams,
    exchange: ExchangeClient = trader.exchange,
  ): Promise<void> {
    // A rollback may follow a network switch, and the other network has another id for USDC.
    const token = this.#tokens.get(trader.network) ?? (await this.#options.markets.getUsdcTokenId());
    const transfer = { destination: trader.user, sourceDex, destinationDex, token, amount };
    await moveMoney(trader, () => exchange.sendAsset(transfer));
    this.#tokens.set(trader.network, token);
  }

  /** Whether all DEXs share one balance, so that no transfer is needed. */
  async #drawsAcrossDexs({ user, network }: Trader): Promise<boolean> {
    await this.#options.feeds.refreshAbstractionModeThrottled(user);
    const mode = this.#options.feeds.getCachedAbstractionMode(user);
    return (
      hyperLiquidModeFoldsSpot(mode) || mode === 'dexAbstraction' || this.#dexAbstractionUsers.has(`${network}:${user}`)
    );
  }

  /** Moves an order's margin to its DEX. Returns the transfer to reverse if the order fails. */
  async handleHip3PreOrder(
    trader: Trader,
    order: FundedOrder & { dexName: string },
  ): Promise<CollateralTransfer | undefined> {
    return this.bringCollateral(trader, order.dexName, () => this.calculateRequiredMargin(trader, order));
  }

  /** Moves a required amount of dollars to a DEX. */
  async bringCollateral(
    trader: Trader,
    dexName: string,
    getRequiredMargin: () => Promise<RequiredMargin>,
  ): Promise<CollateralTransfer | undefined> {
    if (!(await this.#options.markets.isUsdcCollateralDex(dexName))) {
      this.#reports.log('HyperLiquidProvider: Rejecting order for non-USDC-collateral DEX', { dexName });
      throw perpsError(PERPS_ERROR_CODES.UNSUPPORTED_COLLATERAL);
    }
    if (await this.#drawsAcrossDexs(trader)) {
      this.#reports.log('Using Unified Account (no manual transfer)', { dexName });
      return undefined;
    }
    this.#reports.log('Using manual auto-transfer', { dexName });
    const required = await getRequiredMargin();
    try {
      return await this.#autoTransferForHip3Order(trader, { targetDex: dexName, required });
    } catch (error) {
      if (!ensureError(error).message.includes('Cannot transfer with DEX abstraction enabled')) throw error;
      this.#reports.log('Detected DEX abstraction is enabled, switching mode', { dexName });
      this.#dexAbstractionUsers.add(`${trader.network}:${trader.user}`);
      return undefined;
    }
  }

  async calculateRequiredMargin(
    { info, user }: Trader,
    { symbol, dexName, positionSize, orderPrice, fillPrice = orderPrice, leverage: asked, isBuy }: FundedOrder,
  ): Promise<RequiredMargin> {
    const positions = await this.#options.accounts.queryDexPositions({ info, user, dex: dexName });
    const position = positions.find((one) => one.symbol === symbol);
    const leverage = asked ?? (await info.activeAssetData({ user, coin: symbol })).leverage.value;
    const marginOf = (size: BigNumber.Value) =>
      new BigNumber(size).times(String(orderPrice)).times(HIP3_MARGIN_CONFIG.BufferMultiplier).dividedBy(leverage);
    const leastOf = (size: BigNumber) => size.times(String(fillPrice)).dividedBy(leverage);
    const size = new BigNumber(String(positionSize));
    const held = new BigNumber(position?.size ?? 0).abs();
    if (!position || held.isZero()) return [marginOf(size), leastOf(size)];
    // The exchange requires the margin of the whole position before it counts the margin already held.
    if (Number(position.size) > 0 === isBuy) return [marginOf(held.plus(size)), marginOf(size), leastOf(size)];
    // The closed part of the position frees its margin.
    const closed = BigNumber.min(held, size);
    const freed = closed.dividedBy(held).times(position.marginUsed);
    const opened = size.minus(closed);
    return [marginOf(size), marginOf(opened).minus(freed), leastOf(opened).minus(freed)];
  }

  async #autoTransferForHip3Order(
    trader: Trader,
    { targetDex, required }: { targetDex: string; required: RequiredMargin },
  ): Promise<CollateralTransfer | undefined> {
    const [full] = required;
    const balance = await this.#getBalanceForDex(trader, targetDex);
    for (const requirement of required) {
      const shortfall = requirement.minus(balance);
      this.#reports.log('HyperLiquidProvider: HIP-3 balance check', {
        balance: balance.toFixed(2),
        requirement: requirement.toFixed(2),
        shortfall: shortfall.toFixed(2),
      });
      if (!shortfall.isGreaterThan(0)) return undefined;
      const requiredAmount = shortfall.toFixed(USDC_DECIMALS, BigNumber.ROUND_UP);
      const source = await this.#findSourceDexWithBalance(trader, { targetDex, requiredAmount });
      if (!source) continue;
      const { sourceDex } = source;
      // The lowest amount leaves nothing for a price that moves before the order arrives, so more is sent if possible.
      const target = requirement === required.at(-1) ? full : requirement;
      const wanted = target.minus(balance).decimalPlaces(USDC_DECIMALS, BigNumber.ROUND_UP);
      const amount = BigNumber.min(wanted, source.balance).toFixed(USDC_DECIMALS, BigNumber.ROUND_DOWN);
      this.#reports.log('HyperLiquidProvider: Executing HIP-3 auto-transfer', { amount, sourceDex, targetDex });
      await this.transferBetweenDexs(trader, { sourceDex, destinationDex: targetDex, amount });
      return { amount, sourceDex };
    }
    throw new Error(
      `Insufficient balance for HIP-3 order. Required: ${full.toFixed(2)} USDC on ${targetDex} DEX, Available: ${balance.toFixed(2)} USDC. Please transfer funds to ${targetDex} DEX.`,
    );
  }

  /** The first DEX that has the whole amount. */
  async #findSourceDexWithBalance(
    trader: Trader,
    { targetDex, requiredAmount }: { targetDex: string; requiredAmount: DecimalText },
  ): Promise<{ sourceDex: string; balance: BigNumber } | undefined> {
    for (const dex of await this.#options.markets.getValidatedDexs()) {
      if (dex === targetDex) continue;
      try {
        if (!(await this.#options.markets.isUsdcCollateralDex(dex))) continue;
        const balance = await this.#getBalanceForDex(trader, dex);
        if (balance.isGreaterThanOrEqualTo(requiredAmount)) return { sourceDex: dex ?? '', balance };
      } catch (error) {
        const { message } = ensureError(error);
        this.#reports.log(`Could not fetch ${dex ? `balance for DEX ${dex}` : 'main DEX balance'}`, { message });
      }
    }
    return undefined;
  }

  async #getBalanceForDex({ info, user }: Trader, dex: string | null): Promise<BigNumber> {
    const state = await info.clearinghouseState({ user, ...ofDex(dex) });
    return new BigNumber(adaptAccountStateFromSDK(state).withdrawableBalance);
  }

  /** Never rejects: the caller already reports the order's failure. */
  async handleHip3OrderRollback(
    trader: Trader,
    { dexName, transfer }: { dexName: string; transfer: CollateralTransfer },
  ): Promise<void> {
    const data = { reason: 'order_failed', dexName, ...transfer };
    this.#reports.log('HyperLiquidProvider: Rolling back failed order transfer', data);
    try {
      const back = { sourceDex: dexName, destinationDex: transfer.sourceDex, amount: transfer.amount };
      await this.transferBetweenDexs(trader, back, trader.rollback);
    } catch (error) {
      this.#reports.error(error, 'placeOrder:rollback', {
        ...data,
        note: 'Rollback failed - funds remain on HIP-3 DEX',
      });
    }
  }

  /** Returns the margin that a filled order did not use. Never rejects, as the order itself has succeeded. */
  async rebalanceAfterOrder(
    trader: Trader,
    { dexName, transfer }: { dexName: string; transfer: CollateralTransfer },
  ): Promise<void> {
    await this.#giveBack(trader, { sourceDex: dexName, destinationDex: transfer.sourceDex, most: transfer.amount });
  }

  /** Moves a closed position's margin back to the main DEX. Never rejects. */
  async autoTransferBackAfterClose(
    trader: Trader,
    { sourceDex, position }: { sourceDex: string; position: PerpsPosition },
  ): Promise<void> {
    try {
      // The main DEX accepts only USDC, and a hardware wallet would ask for a signature that is then refused.
      if (!(await this.#options.markets.isUsdcCollateralDex(sourceDex)) || (await this.#drawsAcrossDexs(trader)))
        return;
      const { info, user } = trader;
      const ask = { user, ...ofDex(sourceDex) };
      const [state, orders] = await Promise.all([info.clearinghouseState(ask), info.frontendOpenOrders(ask)]);
      const isEmpty = state.assetPositions.length === 0 && orders.length === 0;
      const left =
        state.assetPositions.find((one) => one.position.coin === position.symbol)?.position.marginUsed ?? '0';
      const freed = BigNumber.max(0, new BigNumber(position.marginUsed).minus(left)).toFixed();
      await this.#giveBack(trader, { sourceDex, destinationDex: '', most: isEmpty ? undefined : freed });
    } catch (error) {
      this.#reports.log('❌ Auto-transfer back exception', { error: ensureError(error).message });
    }
  }

  async #giveBack(
    trader: Trader,
    { sourceDex, destinationDex, most }: { sourceDex: string; destinationDex: string; most?: DecimalText },
  ): Promise<void> {
    try {
      const balance = await this.#getBalanceForDex(trader, sourceDex);
      const amount = BigNumber.min(balance, most ?? balance).decimalPlaces(USDC_DECIMALS, BigNumber.ROUND_DOWN);
      if (!amount.isGreaterThan(0)) return;
      const transfer = { sourceDex, destinationDex, amount: amount.toFixed() };
      await this.transferBetweenDexs(trader, transfer, trader.rollback);
      this.#reports.log('✅ Auto-transfer back successful', transfer);
    } catch (error) {
      this.#reports.log('❌ Auto-transfer back failed', { error: ensureError(error).message });
    }
  }

  /** Sends the withdrawal once. If its outcome is unknown, the result holds the id that the history will show. */
  async withdraw(trader: Trader, { amount, destination }: PerpsWithdrawParams): Promise<PerpsWithdrawResult> {
    await this.#gatherOnMainDex(trader, amount);
    let withdrawalId: string | undefined;
    try {
      const withdrawal = { destination: destination || trader.user, amount };
      const moved = await moveMoney(trader, () => trader.exchange.withdraw3(withdrawal));
      withdrawalId = String(moved.nonce);
      const estimatedArrivalTime = Date.now() + HYPERLIQUID_WITHDRAWAL_MINUTES * 60_000;
      return { success: true, withdrawalId, estimatedArrivalTime, ...(moved.hash && { txHash: moved.hash }) };
    } catch (error) {
      if (!(error instanceof UnknownOutcomeError)) throw error;
      withdrawalId = String(error.nonce);
      return { success: false, withdrawalId, error: PERPS_ERROR_CODES.WITHDRAW_OUTCOME_UNKNOWN };
    }
  }

  /**
   * Moves money to the main DEX for an order, in accounts with separate balances, as users see only their sum. Never
   * rejects, since the exchange may accept the order with less.
   */
  async bringToMainDex(trader: Trader, getRequiredMargin: () => Promise<RequiredMargin>): Promise<void> {
    if (hyperLiquidModeFoldsSpot(this.#options.feeds.getCachedAbstractionMode(trader.user))) return;
    try {
      if ((await this.#options.markets.getValidatedDexs()).length === 1 || (await this.#drawsAcrossDexs(trader)))
        return;
      await this.#gatherOnMainDex(trader, (await getRequiredMargin())[0]);
    } catch (error) {
      this.#reports.log('Could not gather dollars on the main DEX', { error: ensureError(error).message });
    }
  }

  /** Withdrawals leave only from the main DEX, while the app shows the sum of all DEXs. */
  async #gatherOnMainDex(trader: Trader, amount: BigNumber.Value): Promise<void> {
    if (await this.#drawsAcrossDexs(trader)) return;
    const needed = new BigNumber(amount).decimalPlaces(USDC_DECIMALS, BigNumber.ROUND_UP);
    let missing = needed.minus(await this.#getBalanceForDex(trader, null));
    for (const dex of await this.#options.markets.getValidatedDexs()) {
      if (!missing.isGreaterThan(0)) return;
      if (dex === null || !(await this.#options.markets.isUsdcCollateralDex(dex))) continue;
      const part = BigNumber.min(missing, await this.#getBalanceForDex(trader, dex));
      if (!part.isGreaterThan(0)) continue;
      await this.transferBetweenDexs(trader, { sourceDex: dex, destinationDex: '', amount: part.toFixed() });
      missing = missing.minus(part);
    }
  }
}

type Movement = { nonce: number | undefined; hash?: string };

/** Never sends a transfer twice: if the answer is lost, the ledger is searched for the signed nonce. */
async function moveMoney(trader: Trader, act: () => Promise<unknown>): Promise<Movement> {
  const { info, user } = trader;
  return sendOnce(trader, {
    async act() {
      await act();
      return { nonce: trader.getLastNonce(), hash: undefined };
    },
    async look(nonce) {
      const updates = await info.userNonFundingLedgerUpdates({ user, startTime: nonce - CLOCK_TOLERANCE_MS });
      const entry = updates.find(({ delta }) => 'nonce' in delta && delta.nonce === nonce);
      return entry && { nonce, hash: entry.hash };
    },
    unknown: 'The exchange cannot be asked whether the money has moved',
  });
}
