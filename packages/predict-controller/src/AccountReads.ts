/*
 * Answers questions about the user's positions, activity, balance and eligibility by running
 * provider calls through `host.read`, and copies some answers into the host's state. Reads that
 * accept an address fall back to the EVM account of the selected group. That address is fixed
 * before the request starts, so a change of selection meanwhile cannot file an answer under
 * another account. State writes go through `#update`, which stops working after `end`. Eligibility
 * takes its own path: it does not use `host.read`, and its errors end up in the state instead of
 * with the caller.
 */
import { isYoungerThan } from '@nembra/controller-host';
import { type Hex, isEvmAccountType, toHex } from '@nembra/primitives';
import { GEO_BLOCKED_COUNTRIES } from './constants';
import { ensureError, PREDICT_ERROR_CODES } from './errors';
import { findByAddress, type PredictHost, setByAddress } from './host';
import { log } from './polymarket/platform';
import type {
  PredictAccountState,
  PredictActivityRecord,
  PredictPositionRecord,
  PredictUnrealizedPnL,
} from './types/account';
import type { GetActivityParams, GetPositionsParams } from './types/provider';
import type { PredictSigner } from './types/signer';

const BALANCE_LIFE_MS = 1000;

/** The address is optional; without one, the selected account is used. */
type Selected<Params extends { address: Hex }> = Omit<Params, 'address'> & { address?: Hex };

/** Reads what the venue knows of the user. Nothing here asks for a signature. */
export class AccountReads {
  /**
   * Never reset, so an instance that has ended cannot be used for writing again.
   */
  #hasEnded = false;
  /**
   * Becomes true with the first `refreshEligibility` and lets `recheckEligibility` do nothing
   * before that.
   */
  #wantsEligibility = false;
  /**
   * The check under way, shared by callers that come in the meantime.
   */
  #eligibilityCheck: Promise<void> | undefined;

  constructor(readonly host: PredictHost) {}

  /** Stops writing answers to the state; callers still get theirs. */
  end(): void {
    this.#hasEnded = true;
  }

  /**
   * A request may still be running when `end` is called; its late answer is then kept out of the
   * state.
   */
  #update(change: Parameters<PredictHost['update']>[0]): void {
    if (!this.#hasEnded) this.host.update(change);
  }

  /** The address of the account that owns the trading wallet: the selected group's EVM account. */
  getEvmAccountAddress(): Hex | undefined {
    const accounts = this.host.messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    // Undefined if the selected group has no EVM account.
    return accounts.find(({ type }) => isEvmAccountType(type))?.address as Hex | undefined;
  }

  /**
   * For reads that make no sense without an owner. It throws before any request is made.
   */
  requireEvmAccountAddress(): Hex {
    const address = this.getEvmAccountAddress();
    if (!address) throw new Error('No EVM account is selected');
    return address;
  }

  /** Returns a signer for the account, which does not change when the user selects another one. */
  getSigner(address: Hex = this.requireEvmAccountAddress()): PredictSigner {
    const { messenger } = this.host;
    // The address is taken once, when the signer is created, while the signing itself is passed on
    // to the keyring controller at each call.
    return {
      address,
      signTypedMessage: (message, version) => messenger.call('KeyringController:signTypedMessage', message, version),
      signPersonalMessage: (message) => messenger.call('KeyringController:signPersonalMessage', message),
    };
  }

  async getPositions(params: Selected<GetPositionsParams> = {}): Promise<PredictPositionRecord[]> {
    const { claimable, marketId, outcomeId, offset } = params;
    const address = params.address ?? this.requireEvmAccountAddress();
    // A part of the list must not replace the whole list in the state.
    const isWholeList = !marketId && !outcomeId && !offset;
    // Writes the outcome, the time and an optional further change in one update, so that observers
    // do not see new positions beside an old error.
    const note = (lastError: string | null, change?: Parameters<PredictHost['update']>[0]) =>
      this.#update((state) => {
        state.lastError = lastError;
        state.lastUpdateTimestamp = Date.now();
        change?.(state);
      });
    return this.host.read(
      {
        method: 'getPositions',
        name: 'Predict Get Positions',
        tags: { claimable: claimable ?? false },
        errorContext: { claimable, marketId },
        fallbackErrorCode: PREDICT_ERROR_CODES.POSITIONS_FAILED,
        traceData: ({ length }) => ({ positionCount: length }),
        updateErrorState: false,
      },
      async (provider) => {
        try {
          const positions = await provider.getPositions({ ...params, address });
          // Success clears the last error, also when the positions themselves are not stored.
          note(null, ({ claimablePositions }) => {
            // A request for positions that are not claimable says nothing about winnings, so the
            // stored ones stay.
            if (claimable === false || !isWholeList) return;
            // With `claimable` set, the provider was already asked for winnings only. Without it,
            // the list is mixed and is filtered here: of 5 positions with 2 claimable ones, 2 are
            // stored.
            const winnings = claimable ? positions : positions.filter((position) => position.claimable);
            setByAddress(claimablePositions, address, winnings);
          });
          return positions;
        } catch (error) {
          // The error is noted for the screens and then thrown again, so that `host.read` and the
          // caller learn of it too.
          note(error instanceof Error ? error.message : PREDICT_ERROR_CODES.POSITIONS_FAILED);
          throw error;
        }
      },
    );
  }

  async getActivity({ address, limit, offset }: Selected<GetActivityParams> = {}): Promise<PredictActivityRecord[]> {
    const owner = address ?? this.requireEvmAccountAddress();
    // Leaves out options that were not given, instead of passing them on as undefined.
    const page = { ...(limit !== undefined && { limit }), ...(offset !== undefined && { offset }) };
    return this.host.read(
      {
        method: 'getActivity',
        name: 'Predict Get Activity',
        fallbackErrorCode: PREDICT_ERROR_CODES.ACTIVITY_NOT_AVAILABLE,
        traceData: ({ length }) => ({ activityCount: length }),
      },
      async (provider) => {
        const activity = await provider.getActivity({ address: owner, ...page });
        // This is part of the same read, so the activity is not returned if the wallet cannot be
        // determined.
        const { address: tradingWallet } = await provider.getKnownAccountState(owner);
        // Lists of activity recognise payments to and from this wallet.
        if (findByAddress(this.host.state.accountMeta, owner)?.tradingWallet !== tradingWallet) {
          // Runs only when the wallet differs from the stored one, which spares a state change
          // with every look at the activity.
          this.#update(({ accountMeta }) => setByAddress(accountMeta, owner, { tradingWallet }));
        }
        return activity;
      },
    );
  }

  async getUnrealizedPnL({ address }: { address?: Hex } = {}): Promise<PredictUnrealizedPnL | undefined> {
    const owner = address ?? this.requireEvmAccountAddress();
    return this.host.read(
      {
        method: 'getUnrealizedPnL',
        name: 'Predict Get Unrealized Pn L',
        fallbackErrorCode: 'Failed to fetch unrealized P&L',
      },
      (provider) => provider.getUnrealizedPnL({ address: owner }),
    );
  }

  async getAccountState(): Promise<PredictAccountState> {
    const ownerAddress = this.requireEvmAccountAddress();
    return this.host.read(
      { method: 'getAccountState', name: 'Predict Get Account State', updateErrorState: false },
      (provider) => provider.getAccountState({ ownerAddress }),
    );
  }

  /** In dollars. Cached for a second. */
  async getBalance({ address }: { address?: Hex } = {}): Promise<number> {
    const owner = address ?? this.requireEvmAccountAddress();
    // Shared with `traceData` below, which is a function so that it can report the value after the
    // read has changed it.
    let cached = true;
    return this.host.read(
      {
        method: 'getBalance',
        name: 'Predict Get Balance',
        traceData: () => ({ cached }),
        updateErrorState: false,
      },
      async (provider) => {
        const known = findByAddress(this.host.state.balances, owner);
        // Subtracting the lifetime gives back the time of writing: an entry valid until 11,000 was
        // written at 10,000. Checking only `validUntil` would keep a balance for an hour too long
        // after the clock was set back by an hour.
        if (known && isYoungerThan(BALANCE_LIFE_MS, known.validUntil - BALANCE_LIFE_MS)) return known.balance;
        cached = false;
        // Has to come before the balance is read, or the provider might answer from an older
        // block.
        await this.invalidateQueryCache(provider.chainId);
        const balance = await provider.getBalance({ address: owner });
        // The second starts when the answer arrives, so a slow request does not use up the
        // lifetime.
        this.#update(({ balances }) =>
          setByAddress(balances, owner, { balance, validUntil: Date.now() + BALANCE_LIFE_MS }),
        );
        return balance;
      },
    );
  }

  /** Checks for a new block, so that balances are read again. */
  async invalidateQueryCache(chainId: number): Promise<void> {
    const { messenger, reportError } = this.host;
    const id = messenger.call('NetworkController:findNetworkClientIdByChainId', toHex(chainId));
    const { blockTracker } = messenger.call('NetworkController:getNetworkClientById', id);
    // Only the block check is guarded. If it fails, the error is reported and the balance is read
    // all the same, whereas an error from the network lookups above reaches the caller.
    try {
      await blockTracker.checkForLatestBlock();
    } catch (error) {
      log('PredictController: Error invalidating query cache', describe(error));
      reportError(error, 'invalidateQueryCache', { chainId });
    }
  }

  /** Never rejects. Until the venue answers, and when it does not, the user counts as not eligible. */
  refreshEligibility(): Promise<void> {
    this.#wantsEligibility = true;
    // Calls during a check get the same promise. Clearing it afterwards lets the next call ask
    // anew.
    this.#eligibilityCheck ??= this.#checkEligibility().finally(() => {
      this.#eligibilityCheck = undefined;
    });
    return this.#eligibilityCheck;
  }

  /** Call it when the user or the network returns: eligibility may be unknown, or known for another place. */
  recheckEligibility(): void {
    // Does nothing until something has asked for eligibility, so returning to the app causes no
    // request by itself.
    if (this.#wantsEligibility) void this.refreshEligibility();
  }

  async #checkEligibility(): Promise<void> {
    const { host } = this;
    log('PredictController: Refreshing eligibility');
    try {
      // When requests are not allowed, the provider is not asked and the result is marked as
      // unknown rather than as a refusal.
      const answer = host.isAllowed() ? await host.provider.isEligible() : { isEligible: false, isUnknown: true };
      const { isEligible, country, isUnknown } = answer;
      // The local list can only take eligibility away: a yes from the venue is overruled for a
      // listed country, but a no stays a no. Without a country, the venue's answer decides.
      const eligible = isEligible && !(country && isLocallyGeoblocked({ country }));
      this.#update((state) => {
        // Replaces the whole object, so a country or an unknown mark from the previous check does
        // not linger.
        state.eligibility = { eligible, ...(country && { country }), ...(isUnknown && { isUnknown }) };
      });
    } catch (error) {
      // A failed check also overwrites an earlier yes.
      this.#update((state) => {
        state.eligibility = { eligible: false, isUnknown: true };
      });
      log('PredictController: Eligibility refresh failed', describe(error));
      host.reportError(error, 'refreshEligibility.provider', { providerId: host.provider.providerId });
    }
  }
}

/**
 * Compares the first two letters in upper case, so a code with a region such as "de-by" is looked
 * up as "DE".
 */
const isLocallyGeoblocked = ({ country }: { country: string }) =>
  GEO_BLOCKED_COUNTRIES.some((blocked) => blocked.country === country.slice(0, 2).toUpperCase());

/**
 * Anything can be thrown in JavaScript, so the value is made into an error before its message is
 * read.
 */
const describe = (error: unknown) => ({ error: ensureError(error).message, timestamp: new Date().toISOString() });
