import { HttpError } from '@nembra/controller-host';
import { withoutRequestDetails } from '@nembra/redaction';
import { getDefaultTransakState } from './defaultState';
import { getRampsErrorInfo } from './errors';
import { lastStep } from './getInternalOrderCode';
import { readFlag } from './headlessProviders';
import { type RampsOrder, type RampsOrderAnswer, RampsOrderStatus } from './orders';
import type {
  TransakAccessToken,
  TransakBuyQuote,
  TransakDepositOrder,
  TransakKycRequirement,
  TransakOrderAnswer,
  TransakUserDetails,
  TransakUserLimits,
  TransakUserPatch,
} from './transakTypes';
import type { NativeProviderMethods, RampsControllerMessenger, ResourceState, TransakState } from './types';

export type NativeProviderOptions = {
  messenger: RampsControllerMessenger;
  /** The controller's orders, those of other providers among them. */
  orders: {
    list(): readonly RampsOrder[];
    find(order: { providerOrderId: string }): RampsOrder | undefined;
    /** Fills in the fields that an answer lacks. */
    complete(
      answer: RampsOrderAnswer,
      asked: { providerCode: string; orderCode: string; walletAddress: string },
    ): RampsOrder;
    keep(order: RampsOrder): RampsOrder;
  };
  getState(): TransakState;
  update(change: (state: TransakState) => void): void;
  /** Erases the stored sign-in. */
  forgetToken(): Promise<void>;
};

/** Buys through the provider whose steps are all screens of the wallet: sign-in, identity, order and payment. */
export class NativeProvider implements NativeProviderMethods {
  readonly #options: NativeProviderOptions;
  readonly #messenger: RampsControllerMessenger;
  /** The latest request for each resource of the state. */
  readonly #latestCalls = new Map<string, symbol>();
  /** Running requests for an order, by quote, wallet and payment method. */
  readonly #placing = new Map<string, Promise<TransakDepositOrder>>();
  /** Changes when the wallet is reset. */
  #walletEra = 0;

  constructor(options: NativeProviderOptions) {
    this.#options = options;
    this.#messenger = options.messenger;
  }

  /** Ends the session when the wallet is reset. Answers to earlier requests no longer change the state. */
  reset(): void {
    this.#walletEra++;
    this.#messenger.call('TransakService:clearAccessToken');
  }

  /** Without its key the provider cannot be asked for anything. */
  hasKey(): boolean {
    return this.#readKey() !== null;
  }

  transakSetAccessToken(token: TransakAccessToken): void {
    this.#messenger.call('TransakService:setAccessToken', token);
    this.#setAuthenticated(true);
  }

  transakClearAccessToken(): void {
    this.#messenger.call('TransakService:clearAccessToken');
    this.#setAuthenticated(false);
  }

  transakSendUserOtp(email: string): Promise<{ stateToken: string }> {
    return this.#ask(() => this.#messenger.call('TransakService:sendUserOtp', email));
  }

  async transakVerifyUserOtp(email: string, otp: string, stateToken: string): Promise<TransakAccessToken> {
    const era = this.#walletEra;
    const token = await this.#ask(() => this.#messenger.call('TransakService:verifyUserOtp', email, otp, stateToken));
    // The caller stores the token for the next start, which would sign in the wallet's next owner.
    if (era !== this.#walletEra) throw new Error('The wallet was reset meanwhile');
    this.#setAuthenticated(true);
    return token;
  }

  async transakLogout(): Promise<unknown> {
    try {
      return await this.#ask(() => this.#messenger.call('TransakService:logout'));
    } finally {
      await this.#signOut();
    }
  }

  transakGetUserDetails(): Promise<TransakUserDetails> {
    return this.#fetch('userDetails', () => this.#messenger.call('TransakService:getUserDetails'));
  }

  transakGetBuyQuote(
    ...ask: [fiatCurrencyId: string, cryptoCurrencyId: string, chainId: string, paymentMethod: string, amount: string]
  ): Promise<TransakBuyQuote> {
    return this.#fetch('buyQuote', () => this.#messenger.call('TransakService:getBuyQuote', ...ask));
  }

  transakGetKycRequirement(quoteId: string): Promise<TransakKycRequirement> {
    return this.#fetch('kycRequirement', () => this.#messenger.call('TransakService:getKycRequirement', quoteId));
  }

  transakPatchUser(data: TransakUserPatch): Promise<unknown> {
    return this.#ask(() => this.#messenger.call('TransakService:patchUser', data));
  }

  transakSubmitSsnDetails(ssn: string, quoteId: string): Promise<unknown> {
    return this.#ask(() => this.#messenger.call('TransakService:submitSsnDetails', ssn, quoteId));
  }

  transakGetIdProofUrl(quoteId: string): Promise<string> {
    return this.#ask(() => this.#messenger.call('TransakService:getIdProofUrl', quoteId));
  }

  transakRequestOtt(): Promise<string> {
    return this.#ask(() => this.#messenger.call('TransakService:requestOtt'));
  }

  transakCreateOrder(quoteId: string, walletAddress: string, paymentMethod: string): Promise<TransakDepositOrder> {
    const key = [quoteId, walletAddress, paymentMethod].join();
    // After a double tap, the second order would cancel the first one, whose bank details may already be shown.
    const running = this.#placing.get(key);
    if (running) return running;
    const paidIds = this.#options.orders
      .list()
      .filter(({ isPaymentSent, status }) => status === RampsOrderStatus.Pending || isPaymentSent)
      // The provider does not know the code that the wallet has given a card payment.
      .map(({ id, providerOrderId }) => lastStep(id) || providerOrderId);
    const placing = this.#takeDepositOrder(walletAddress, () =>
      this.#messenger.call('TransakService:createOrder', quoteId, walletAddress, paymentMethod, paidIds),
    ).finally(() => this.#placing.delete(key));
    this.#placing.set(key, placing);
    return placing;
  }

  transakGetOrder(orderId: string, walletAddress: string): Promise<TransakDepositOrder> {
    return this.#takeDepositOrder(walletAddress, () =>
      this.#messenger.call('TransakService:getOrder', orderId, walletAddress),
    );
  }

  async transakFindOrders(walletAddress: string): Promise<boolean> {
    const active = await this.#ask(() => this.#messenger.call('TransakService:getActiveOrders'));
    let knowsAll = true;
    for (const { orderId } of active) {
      // Orders for other accounts are refused, so some may stay unknown.
      if (!this.#options.orders.find({ providerOrderId: orderId })) {
        await this.transakGetOrder(orderId, walletAddress).catch(() => {
          knowsAll = false;
        });
      }
    }
    return knowsAll;
  }

  /** Stores the order at once: the app may be closed before the next screen, while the money is on its way. */
  async #takeDepositOrder(walletAddress: string, ask: () => Promise<TransakOrderAnswer>): Promise<TransakDepositOrder> {
    const era = this.#walletEra;
    const { paymentDetails, ...answer } = await this.#ask(ask);
    const providerCode = answer.id.split('/')[2] ?? '';
    const order = this.#options.orders.complete(answer, { providerCode, orderCode: answer.id, walletAddress });
    return { ...(era === this.#walletEra ? this.#options.orders.keep(order) : order), paymentDetails };
  }

  transakGetUserLimits(fiatCurrency: string, paymentMethod: string, kycType: string): Promise<TransakUserLimits> {
    return this.#ask(() => this.#messenger.call('TransakService:getUserLimits', fiatCurrency, paymentMethod, kycType));
  }

  async transakConfirmPayment(orderId: string, paymentMethod: string): Promise<unknown> {
    const note = (isPaymentSent: boolean) => {
      const order = this.#options.orders.find({ providerOrderId: orderId });
      if (order) this.#options.orders.keep({ ...order, isPaymentSent });
    };
    // Store this before the answer arrives: if the app closes meanwhile, a new order would cancel this one.
    note(true);
    try {
      return await this.#ask(() => this.#messenger.call('TransakService:confirmPayment', orderId, paymentMethod));
    } catch (error) {
      // The provider may not have received the confirmation, so the user must be able to repeat it.
      note(false);
      throw error;
    }
  }

  transakCancelOrder(orderId: string): Promise<void> {
    return this.#ask(() => this.#messenger.call('TransakService:cancelOrder', orderId));
  }

  transakGeneratePaymentWidgetUrl(
    ...widget: [ott: string, quote: TransakBuyQuote, wallet: string, extra?: Record<string, string>]
  ): string {
    this.#passKey();
    return this.#messenger.call('TransakService:generatePaymentWidgetUrl', ...widget);
  }

  transakCreateWidgetUrl(
    ...widget: [quote: TransakBuyQuote, wallet: string, extra?: Record<string, string>]
  ): Promise<string> {
    return this.#ask(() => this.#messenger.call('TransakService:createWidgetUrl', ...widget));
  }

  async #fetch<Name extends 'userDetails' | 'buyQuote' | 'kycRequirement'>(
    name: Name,
    fetch: () => Promise<NonNullable<TransakState[Name]['data']>>,
  ): Promise<NonNullable<TransakState[Name]['data']>> {
    const era = this.#walletEra;
    const call = Symbol(name);
    this.#latestCalls.set(name, call);
    const write = (change: Partial<ResourceState<unknown>>) => {
      // An outdated quote must not appear beside the new amount.
      if (era !== this.#walletEra || this.#latestCalls.get(name) !== call) return;
      this.#options.update((state) => {
        const { errorKey: _old, ...resource } = state[name];
        Object.assign(state, { [name]: { ...resource, ...change } });
      });
    };
    write({ isLoading: true, error: null });
    try {
      const data = await this.#ask(fetch);
      write({ data, isLoading: false });
      return data;
    } catch (error) {
      const { message, errorKey } = getRampsErrorInfo(error);
      write({ isLoading: false, error: withoutRequestDetails(message), ...(errorKey && { errorKey }) });
      throw error;
    }
  }

  /** Sends a request to the native provider. If it refuses the user's token, signs out here too. */
  async #ask<Result>(ask: () => Promise<Result>): Promise<Result> {
    const era = this.#walletEra;
    this.#passKey();
    try {
      return await ask();
    } catch (error) {
      // While no token is in use, a stored one may still work.
      const { isAuthenticated } = this.#options.getState();
      const isRefused = error instanceof HttpError && error.httpStatus === 401;
      if (isRefused && isAuthenticated && era === this.#walletEra) await this.#signOut();
      throw error;
    }
  }

  async #signOut(): Promise<void> {
    this.transakClearAccessToken();
    this.#options.update((state) => Object.assign(state, getDefaultTransakState()));
    await this.#options.forgetToken();
  }

  #setAuthenticated(isAuthenticated: boolean): void {
    this.#options.update((state) => {
      state.isAuthenticated = isAuthenticated;
    });
  }

  #passKey(): void {
    this.#messenger.call('TransakService:setApiKey', this.#readKey());
  }

  #readKey(): string | null {
    const config = readFlag(this.#messenger.call('RemoteFeatureFlagController:getState'), 'depositConfig');
    const { providerApiKey } = Object(config) as { providerApiKey?: unknown };
    return typeof providerApiKey === 'string' && providerApiKey ? providerApiKey : null;
  }
}
