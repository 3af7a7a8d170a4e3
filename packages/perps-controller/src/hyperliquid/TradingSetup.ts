/*
 * Takes an account through the signatures it needs before trading and works out the builder fee
 * for its orders. A run first asks the exchange about the account in parallel, then handles the
 * unified account, the builder fee and the referral one after another. Outcomes go into
 * PerpsSigningCache, by network and user, which both stops repeated requests and decides whether
 * an order may carry the fee. A run must therefore have recorded the approval before orders
 * include it. Errors that make signing impossible reach the caller; other failures are reported
 * and trading continues.
 */
import type { Hex } from '@nembra/primitives';
import type { UserAbstractionResponse } from '@nktkas/hyperliquid';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { BUILDER_FEE_CONFIG } from '../constants/hyperLiquidConfig';
import { BASIS_POINTS_DIVISOR } from '../constants/perpsConfig';
import type { PerpsNetwork } from '../types/records';
import { ensureError, isHyperLiquidUserNotFoundError } from '../utils/errors';
import {
  HL_ABSTRACTION_WIRE,
  HL_UNIFIED_ACCOUNT_MODE,
  hyperLiquidModeFoldsSpot,
  shouldDeferUnifiedAccountSetup,
} from './accountModes';
import type { Trader } from './HyperLiquidSession';
import type { HyperLiquidSubscriptionService } from './HyperLiquidSubscriptionService';
import { mapError } from './mapError';
import { PerpsSigningCache, type PerpsSigningStep } from './PerpsSigningCache';
import type { Reports } from './reports';

/** Receives the builder fee of this app's orders. Without one, no fee is charged and no approval requested. */
export type PerpsBuilder = { address: Hex; referralCode?: string };
export type PerpsBuilders = Partial<Record<PerpsNetwork, PerpsBuilder>>;

type Options = { builders: PerpsBuilders; feeds: HyperLiquidSubscriptionService; reports: Reports };

/** Prepares an account for trading. Each step is signed once, and a failed step does not block an order. */
export class TradingSetup {
  readonly #options: Options;
  readonly #reports: Reports;

  constructor(options: Options) {
    this.#options = options;
    this.#reports = options.reports;
  }

  /** Returns whether all possible steps are done. */
  async run(trader: Trader, options: { allowUserSigning: boolean }): Promise<boolean> {
    try {
      // The await is needed here: without it a rejection would skip the catch below and reach the
      // caller.
      return await this.#run(trader, options);
    } catch (error) {
      if (isSigningOver(error)) throw error;
      this.#reports.error(error, 'tradingSetup');
      return false;
    }
  }

  async #run(trader: Trader, { allowUserSigning }: { allowUserSigning: boolean }): Promise<boolean> {
    const { info, network, user } = trader;
    const builder = this.#options.builders[network];
    // The user waits for the first order, so the exchange is asked everything at once.
    const [isKnown, isMultiSig, mode, fee] = await Promise.all([
      this.#isWalletOnHyperliquid(trader),
      this.#isHyperliquidMultiSigAccount(trader),
      info.userAbstraction({ user }),
      builder && checkBuilderFeeStatus(trader, builder.address),
    ]);
    // Nothing is signed for an unknown wallet or a multi-sig account. False tells the caller that
    // the setup is not finished.
    if (!isKnown || isMultiSig) return false;
    await this.#setUpUnifiedAccount(trader, mode, allowUserSigning);
    if (builder) {
      // An approval found on the exchange is recorded without a signature, so orders can carry the
      // fee even if this app session never asked. If it is missing and signing is not allowed,
      // nothing is recorded, and a later run may still ask.
      if (fee?.isApproved) PerpsSigningCache.setStep(network, user, 'builderFee', { attempted: true, success: true });
      else if (allowUserSigning) await this.#approveBuilderFee(trader, builder);
      if (builder.referralCode && allowUserSigning) await this.#setUpReferral(trader, builder);
    }
    // A rejected step also ends here, because #signOnce records the failure instead of throwing.
    return true;
  }

  /**
   * The builder fee of an order, in tenths of a basis point. Without the user's approval it is left out, or the
   * exchange would refuse the order.
   */
  getBuilderOrderContext(trader: Trader, discountBips: number | undefined): { b: Hex; f: number } | undefined {
    const builder = this.#options.builders[trader.network];
    // The cache is read, not the exchange, so this stays synchronous. An approval by another
    // account or on the other network does not count.
    if (!builder || !PerpsSigningCache.getStep(trader.network, trader.user, 'builderFee').success) return undefined;
    return { b: builder.address, f: getDiscountedBuilderFee(discountBips) };
  }

  async #setUpUnifiedAccount(trader: Trader, mode: UserAbstractionResponse, allowUserSigning: boolean): Promise<void> {
    const { feeds } = this.#options;
    // Comes before the early return, so the feeds learn the current mode even when there is
    // nothing to change.
    feeds.noteAbstractionMode(trader.user, mode);
    if (hyperLiquidModeFoldsSpot(mode) || shouldDeferUnifiedAccountSetup(mode, allowUserSigning)) return;
    await this.#signOnce(trader, 'unifiedAccount', async () => {
      await trader.exchange.agentSetAbstraction({ abstraction: HL_ABSTRACTION_WIRE[HL_UNIFIED_ACCOUNT_MODE] });
      // Runs only after the exchange has accepted the change, so a failed request leaves the feeds
      // on the mode noted before.
      feeds.noteAbstractionMode(trader.user, HL_UNIFIED_ACCOUNT_MODE);
    });
  }

  async #approveBuilderFee(trader: Trader, { address }: PerpsBuilder): Promise<void> {
    // The exchange expects a percentage as text: a decimal of 0.001 becomes '0.1%'.
    const maxFeeRate = `${BUILDER_FEE_CONFIG.MaxFeeDecimal * 100}%`;
    await this.#signOnce(trader, 'builderFee', () =>
      trader.exchange.approveBuilderFee({ builder: address, maxFeeRate }),
    );
  }

  async #setUpReferral(trader: Trader, builder: PerpsBuilder): Promise<void> {
    // #signOnce checks this too, but testing it first saves both requests below.
    if (PerpsSigningCache.getStep(trader.network, trader.user, 'referral').attempted) return;
    const [isReady, isSet] = await Promise.all([
      this.#isReferralCodeReady(trader, builder),
      this.#checkReferralSet(trader),
    ]);
    // Neither case is recorded as an attempt, so a later run looks again, for example once the
    // builder's code has become ready.
    if (!isReady || isSet) return;
    const code = builder.referralCode ?? '';
    this.#reports.log('[setReferralCode] Setting referral code', { code, network: trader.network });
    await this.#signOnce(trader, 'referral', () => trader.exchange.setReferrer({ code }));
  }

  /** A rejected step is not requested again until the next app start, and the order continues without it. */
  async #signOnce(trader: Trader, step: PerpsSigningStep, sign: () => Promise<unknown>): Promise<void> {
    const { network, user } = trader;
    // Tests the attempt, not the success, so a step the user has declined does not prompt again
    // with each order.
    if (PerpsSigningCache.getStep(network, user, step).attempted) return;
    try {
      await sign();
      PerpsSigningCache.setStep(network, user, step, { attempted: true, success: true });
    } catch (error) {
      // Leaves the step unrecorded, so it can be requested again once signing is possible. The
      // error also ends the remaining steps.
      if (isSigningOver(error)) throw error;
      PerpsSigningCache.setStep(network, user, step, { attempted: true, success: false });
      this.#reports.error(error, 'tradingSetup', { step });
    }
  }

  async #isWalletOnHyperliquid({ info, user, network }: Trader): Promise<boolean> {
    // Only a positive answer is cached. A wallet without ledger entries may get its first deposit
    // at any time, so it is looked up again on each run.
    if (PerpsSigningCache.getWalletRegistered(network, user)?.registered) return true;
    try {
      const isKnown = (await info.userNonFundingLedgerUpdates({ user, startTime: 0 })).length > 0;
      if (isKnown) PerpsSigningCache.setWalletRegistered(network, user, true);
      return isKnown;
    } catch (error) {
      const text = '[isWalletOnHyperliquid] Probe failed, assuming registered';
      this.#reports.log(text, { error: ensureError(error).message });
      // A failed lookup must not stop the setup of an existing account. The assumption is not
      // cached, so the next run asks again.
      return true;
    }
  }

  async #isHyperliquidMultiSigAccount({ info, user }: Trader): Promise<boolean> {
    try {
      // The exchange answers null for an account without multi-sig signers.
      return (await info.userToMultiSigSigners({ user })) !== null;
    } catch (error) {
      const text = '[isHyperliquidMultiSigAccount] Probe failed, assuming single-signer';
      this.#reports.log(text, { error: ensureError(error).message });
      return false;
    }
  }

  async #isReferralCodeReady({ info }: Trader, { address, referralCode = '' }: PerpsBuilder): Promise<boolean> {
    try {
      // Asks about the builder's address, not the user's: the code can be used only once its owner
      // has finished registering it.
      const { referrerState } = await info.referral({ user: address });
      const { stage } = referrerState;
      if (stage !== 'ready') {
        this.#reports.log('[isReferralCodeReady] Referral code not ready', { stage, referralCode, address });
        return false;
      }
      const { code } = referrerState.data;
      if (code.toLowerCase() === referralCode.toLowerCase()) return true;
      // Caught just below, so a mismatch is reported as an error and the referral is skipped,
      // while the order goes on.
      throw new Error(`Ready for referrals but there is a config code mismatch ${code} vs ${referralCode}`);
    } catch (error) {
      this.#reports.error(error, 'isReferralCodeReady', { code: referralCode, referrer: address });
      return false;
    }
  }

  async #checkReferralSet({ info, user }: Trader): Promise<boolean> {
    try {
      // The user's own entry this time: an existing referrer means there is nothing to set.
      return Boolean((await info.referral({ user })).referredBy?.code);
    } catch (error) {
      if (isHyperLiquidUserNotFoundError(error)) {
        this.#reports.log('[checkReferralSet] Wallet not on Hyperliquid yet, treating as no referral');
      } else {
        this.#reports.error(error, 'checkReferralSet', { note: 'Error checking referral status, will retry' });
      }
      // Every failure counts as no referral, so #setUpReferral may go on to request one.
      return false;
    }
  }
}

/**
 * True when the wallet is locked, the account switched or the connection closed: the user was not asked to sign, and
 * the order cannot be signed either.
 */
function isSigningOver(error: unknown): boolean {
  // The errors are compared after mapError, so differently worded failures with the same code are
  // treated alike.
  const { KEYRING_LOCKED, ACCOUNT_CHANGED, CLIENT_NOT_INITIALIZED } = PERPS_ERROR_CODES;
  const codes: readonly string[] = [KEYRING_LOCKED, ACCOUNT_CHANGED, CLIENT_NOT_INITIALIZED];
  return codes.includes(mapError(error).message);
}

/** Whether the user has approved the fee that the app charges. */
export async function checkBuilderFeeStatus(
  { info, user }: Pick<Trader, 'info' | 'user'>,
  builder: Hex,
): Promise<{ isApproved: boolean; currentRate: number | undefined; requiredDecimal: number }> {
  const tenthsBps = await info.maxBuilderFee({ user, builder });
  const { MaxFeeDecimal, MaxFeeTenthsBps } = BUILDER_FEE_CONFIG;
  // The approval is compared with the full fee, not the discounted one, so it covers any discount.
  // With a divisor of 10,000, an approved 100 gives a current rate of 0.001; an approved 0 gives
  // undefined.
  return {
    isApproved: tenthsBps >= MaxFeeTenthsBps,
    currentRate: tenthsBps ? tenthsBps / (BASIS_POINTS_DIVISOR * 10) : undefined,
    requiredDecimal: MaxFeeDecimal,
  };
}

/** In tenths of a basis point. Calculated with integers: 100 x (1 - 0.8) would give 19. */
export function getDiscountedBuilderFee(discountBips = 0): number {
  // Clamping keeps the share between 0 and the divisor, so a discount can neither raise the fee
  // nor make it negative. With a divisor of 10,000, a discount of 8,000 leaves 2,000, and a full
  // fee of 100 becomes 20. A discount of 12,000 counts as 10,000 and gives 0.
  const share = BASIS_POINTS_DIVISOR - Math.min(Math.max(Math.round(discountBips), 0), BASIS_POINTS_DIVISOR);
  // Rounds down, because the fee is sent as a whole number: 34.5 becomes 34, in the user's favour.
  return Math.floor((BUILDER_FEE_CONFIG.MaxFeeTenthsBps * share) / BASIS_POINTS_DIVISOR);
}
