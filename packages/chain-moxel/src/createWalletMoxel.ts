/*
 * Turns one chain's functions into the handlers that the wallet calls with its requests. Keyring
 * and client requests are looked up by name in method tables, and a site's request comes through
 * the keyring table to `answerSite`. Here a payment becomes a `Plan` first, is then agreed to,
 * either in a dialog or by comparison with the amounts of the trade's screen, and only then goes
 * to `sendPlan` or `signPlan`. Failed input checks become answers for the form, while trades and
 * site requests let their errors reach the caller. The typed amounts share a brief cache of
 * spendable amounts, which `confirmSend` and `sendTrade` empty.
 */
import { isYoungerThan } from '@nembra/controller-host';
import type { ConfirmSendAnswer, ConfirmSendParams, InputAnswer, WalletMoxelAnswers } from '@nembra/keyring-records';
import { KeyringRpcMethod } from '@nembra/keyring-records';
import type { HandlerCall, RequestHandler } from '@nembra/moxel-sdk';
import { type CaipAssetType, type CaipChainId, type Json, toTokenMinimalUnit } from '@nembra/primitives';
import { createAccounts, getAccount, toKeyringAccount, withKey } from './accounts';
import { ask, getServices } from './ask';
import {
  convertAssets,
  describeMarkets,
  fetchHistory,
  getAsset,
  lookUpAssets,
  toAmount,
  toFigure,
  toText,
} from './assets';
import { checkMessage } from './checkMessage';
import { type Asker, confirmMessage, confirmPlan } from './dialogs';
import {
  FOLLOW,
  findSent,
  followPayments,
  getPending,
  isEmpty,
  listTransactions,
  readBalances,
  sendPlan,
  signPlan,
} from './payments';
import { changeState, readState } from './store';
import { say, setLanguage } from './texts';
import {
  type Asset,
  type Chain,
  type ChainAccount,
  type CoreTools,
  type Plan,
  Refusal,
  type Services,
  type SiteRequest,
} from './types';

type Params = Record<string, never>;
type Methods = Record<string, (params: never) => unknown>;

const HANDLERS = [
  'onKeyringRequest',
  'onClientRequest',
  'onProtocolRequest',
  'onCronjob',
  'onAssetsLookup',
  'onAssetsConversion',
  'onAssetHistoricalPrice',
  'onAssetsMarketData',
] as const;

/** Creates all handlers of a wallet Moxel from a chain's functions. The chain is created with the first request. */
export function createWalletMoxel(
  createChain: (services: Services) => Chain,
): Record<(typeof HANDLERS)[number], RequestHandler> {
  // Holds the promise and not its result, so requests that arrive together while the wallet starts
  // share one chain.
  let made: Promise<ReturnType<typeof createHandlers>> | undefined;
  const getHandlers = () => {
    made ??= getServices().then((services) => createHandlers(createChain(services)));
    // If the wallet was still starting, the next request tries again.
    made.catch(() => {
      // This only forgets the failed promise. The requests that were waiting for it still reject,
      // because they hold the promise itself.
      made = undefined;
    });
    return made;
  };
  // The chain is awaited first and the handler is called inside an async function, so a handler
  // that throws at once, as for a foreign scope, still gives a rejected promise.
  const handler =
    (name: (typeof HANDLERS)[number]): RequestHandler =>
    async (call) =>
      (await getHandlers())[name](call);
  return Object.fromEntries(HANDLERS.map((name) => [name, handler(name)])) as Record<
    (typeof HANDLERS)[number],
    RequestHandler
  >;
}

function createHandlers(chain: Chain): Record<(typeof HANDLERS)[number], RequestHandler> {
  const keyringMethods: Methods = {
    [KeyringRpcMethod.ListAccounts]: async () =>
      Object.values((await readState()).accounts).map((account) => toKeyringAccount(chain, account)),
    [KeyringRpcMethod.GetAccount]: async ({ id }: { id: string }) =>
      toKeyringAccount(chain, await getAccount(chain, id)),
    [KeyringRpcMethod.CreateAccounts]: async ({ options }: { options: Parameters<typeof createAccounts>[1] }) =>
      (await createAccounts(chain, options)).map((account) => toKeyringAccount(chain, account)),
    [KeyringRpcMethod.DeleteAccount]: async ({ id }: { id: string }) => {
      // Both entries go in one change, so no held amounts stay behind for a deleted account. An
      // unknown id deletes nothing and is answered in the same way.
      await changeState((state) => {
        delete state.accounts[id];
        delete state.held[id];
      });
      return null;
    },
    [KeyringRpcMethod.FilterAccountChains]: ({ chains }: { chains: string[] }) =>
      chains.filter((id) => id === chain.scope),
    [KeyringRpcMethod.GetAccountBalances]: async ({ id, assets }: { id: string; assets?: string[] }) => {
      const balances = await readBalances(chain, await getAccount(chain, id));
      // Only a missing list means all balances. An empty list is a filter too, and gives an empty
      // object.
      return assets
        ? Object.fromEntries(Object.entries(balances).filter(([asset]) => assets.includes(asset)))
        : balances;
    },
    [KeyringRpcMethod.ListAccountAssets]: async ({ id }: { id: string }) => {
      const balances = await readBalances(chain, await getAccount(chain, id));
      // The coin stays in the list even when the account has none of it. Other assets are dropped
      // if `isEmpty` says so of their stored entry.
      const held = (await readState()).held[id];
      return Object.keys(balances).filter((asset) => asset === chain.coin.id || !isEmpty(chain, held?.[asset]));
    },
    [KeyringRpcMethod.ListAccountTransactions]: async ({
      id,
      pagination,
    }: {
      id: string;
      pagination: { limit: number; next?: string | null };
    }) => listTransactions(chain, await getAccount(chain, id), pagination),
    [KeyringRpcMethod.ListRequests]: () => [],
    [KeyringRpcMethod.SetSelectedAccounts]: () => null,
    [KeyringRpcMethod.SubmitRequest]: (request: SiteRequestParams) => answerSite(chain, request),
    [KeyringRpcMethod.ResolveAccountAddress]: async ({ request }: { request: { params?: Json } }) => {
      // Searching the serialised parameters finds the address at any depth, whatever the method
      // calls it. The quotes demand a whole string, so an address inside a longer text is not
      // found. If several own addresses occur, the first account in the state wins.
      const text = JSON.stringify(request.params ?? null);
      const named = Object.values((await readState()).accounts).find(({ address }) => text.includes(`"${address}"`));
      return named ? { address: `${chain.scope}:${named.address}` } : null;
    },
  };
  const tools: CoreTools = {
    getAccount: (id) => getAccount(chain, id),
    getPending,
    async confirmAndSend(account, plan, title, reference) {
      // Undefined means that the user declined. A dialog that closed without an answer throws
      // instead.
      if (!(await confirmPlan(chain, { account, plan, title }))) return undefined;
      return sendPlan(chain, account, plan, reference);
    },
    findReferred: async (reference) => {
      const { referred } = await readState();
      // An own-property check, so that a reference such as "constructor" does not find an
      // inherited member.
      return Object.hasOwn(referred, reference) ? referred[reference] : undefined;
    },
    signText: (account, text) => withKey(chain, account, (key) => chain.signText(text, key)),
  };
  // The chain's own methods are spread in last, so one that has the name of a shared method
  // replaces it. They get `tools` as a second argument, which lets them ask, send and sign without
  // handling the chain object.
  const clientMethods: Methods = {
    onAmountInput: (params: AmountParams) => answerInput(chain, () => readAmount(chain, params)),
    onAddressInput: ({ value, accountId, assetId }: AmountParams) =>
      answerInput(chain, async () => {
        // The form of the address is checked before the account and asset are looked up, so a
        // mistyped address is refused without that work.
        checkAddress(chain, value);
        if (!chain.checkRecipient) return;
        const [account, asset] = await Promise.all([getAccount(chain, accountId), getAsset(chain, assetId)]);
        await chain.checkRecipient({ account, asset, to: value });
      }),
    async getSpendable({ accountId, assetId }: AmountParams) {
      const { asset, spendable } = await findSpendable(chain, accountId, assetId);
      return { amount: toText(asset, spendable) };
    },
    confirmSend: (params: ConfirmSendParams) => confirmSend(chain, params),
    findSent: async ({ accountId, reference }: { accountId: string; reference: string }) => ({
      transactionId: (await findSent(accountId, reference)) ?? null,
    }),
    async computeFee({ transaction, accountId }: TradeParams) {
      const { fee } = await chain.readTransaction(transaction, await getAccount(chain, accountId));
      return [{ type: 'base', asset: toAmount(chain.coin, fee) }];
    },
    signAndSendTransaction: (params: TradeParams) => sendTrade(chain, params),
    async signRewardsMessage({ accountId, message }: { accountId: string; message: string }) {
      const account = await getAccount(chain, accountId);
      const text = atob(message);
      // Only the rewards message, for this account, may be signed without a dialog.
      const [, address] = /^rewards,([^,]+),\d{1,12}$/.exec(text) ?? [];
      // A text of another form leaves `address` undefined, which differs from the account's
      // address as well. One comparison thus covers both the wrong form and the wrong account:
      // `rewards,abc,123` passes only for the account with the address `abc`.
      if (address !== account.address) throw new Error('This text is not signed without a question');
      return { signature: await withKey(chain, account, (key) => chain.signText(text, key)) };
    },
    ...Object.fromEntries(
      Object.entries(chain.clientMethods ?? {}).map(([name, run]) => [name, (params: Json) => run(params, tools)]),
    ),
  };
  const protocolMethods: Methods = chain.protocolMethods ?? {};

  return {
    onKeyringRequest: ({ request }) => run(keyringMethods, request),
    async onClientRequest({ request }) {
      // Set before the method runs, because the methods build their dialogs and refusals with
      // `say`.
      setLanguage(await ask<string>('moxel_getLocale'));
      return run(clientMethods, request);
    },
    onProtocolRequest({ request }) {
      // The parameters wrap the actual request together with its chain. Only the inner request is
      // looked up in the method table.
      const { scope, request: asked } = request.params as { scope: CaipChainId; request: HandlerCall['request'] };
      if (scope !== chain.scope) throw new Error(`This Moxel does not serve ${scope}`);
      return run(protocolMethods, asked);
    },
    async onCronjob({ request }) {
      // A job with any other method does nothing and is answered with null.
      if (request.method === FOLLOW) await followPayments(chain);
      return null;
    },
    onAssetsLookup: ({ request }) => lookUpAssets(chain, request.params as never),
    onAssetsConversion: ({ request }) => convertAssets(request.params as never),
    onAssetHistoricalPrice: ({ request }) => fetchHistory(request.params as never),
    onAssetsMarketData: ({ request }) => describeMarkets(request.params as never),
  };
}

function run(methods: Methods, { method, params }: HandlerCall['request']): unknown {
  // Inherited names such as "toString" count as unknown methods. Missing parameters become an
  // empty object below, so that methods can destructure them.
  if (!Object.hasOwn(methods, method)) throw new Error(`This Moxel has no method "${method}"`);
  return methods[method]!((params ?? {}) as Params as never);
}

type AmountParams = { value: string; accountId: string; assetId?: CaipAssetType };

/**
 * A check reports a fault by throwing. If it resolves, the input is valid, whatever value it
 * gives.
 */
async function answerInput(chain: Chain, check: () => Promise<unknown>): Promise<InputAnswer> {
  try {
    await check();
    return { valid: true, errors: [] };
  } catch (error) {
    return { valid: false, errors: [toFault(chain, error)] };
  }
}

/** Any error that is not a refusal means that a service did not answer, so nothing was signed. */
function toFault(chain: Chain, error: unknown) {
  if (error instanceof Refusal) return { code: error.code, message: error.message };
  return { code: 'unavailable' as const, message: say('unavailable', { chain: chain.name }) };
}

async function readAmount(chain: Chain, { value, accountId, assetId }: AmountParams) {
  // Parsing needs the asset's decimals, so this comes first. An empty field therefore waits for
  // the spendable amount too, and is answered as unavailable if that cannot be fetched.
  const { asset, spendable } = await findSpendable(chain, accountId, assetId);
  const amount = parseTyped(asset, value);
  if (amount > spendable) {
    throw new Refusal(
      'insufficient-balance',
      say('insufficientBalance', { balance: toFigure(asset, spendable), symbol: asset.symbol }),
    );
  }
}

/**
 * Gives an amount above zero in the asset's smallest unit, or throws a refusal for the first fault
 * it finds. The order matters for the message: an empty field and too many decimals have their own
 * texts, and the rest is simply invalid.
 */
function parseTyped(asset: Asset, value: string): bigint {
  if (!value.trim()) throw new Refusal('required', say('amountRequired'));
  const { symbol, decimals } = asset;
  // Counts the digits as typed, trailing zeros included: with 2 decimals, `1.50` passes and
  // `1.500` is refused.
  if ((value.split('.')[1]?.length ?? 0) > decimals) {
    throw new Refusal('too-many-decimals', say('tooManyDecimals', { symbol, decimals }));
  }
  let amount = 0n;
  try {
    amount = toTokenMinimalUnit(value, decimals);
  } catch {
    // The amount stays zero, and is refused below.
  }
  if (amount <= 0n) throw new Refusal('invalid', say('amountInvalid'));
  return amount;
}

function checkAddress(chain: Chain, text: string): void {
  if (chain.isAddress(text)) return;
  // The chain may know what exactly is wrong with the text. The general message is used if it has
  // no explanation.
  throw new Refusal('invalid-address', chain.explainAddress?.(text) ?? say('invalidAddress', { chain: chain.name }));
}

const SPENDABLE_MS = 10_000;
/**
 * Keeps promises and not amounts, so digits typed while a request is running wait for that one.
 * The key joins account and asset. An old entry is not removed by time, but replaced when it is
 * next needed.
 */
const spendables = new Map<string, { at: number; amount: Promise<bigint> }>();

/** Cached, because it is requested with every typed digit. */
async function findSpendable(chain: Chain, accountId: string, assetId: CaipAssetType | undefined) {
  const [account, asset] = await Promise.all([getAccount(chain, accountId), getAsset(chain, assetId)]);
  const key = `${accountId} ${asset.id}`;
  const known = spendables.get(key);
  if (known && isYoungerThan(SPENDABLE_MS, known.at)) return { asset, spendable: await known.amount };
  const amount = getPending(accountId).then((pending) => chain.fetchSpendable({ account, asset, pending }));
  // The age counts from the start of the request, not from its answer.
  spendables.set(key, { at: Date.now(), amount });
  // Without this, a single failure would be repeated to each digit until the entry is too old.
  amount.catch(() => spendables.delete(key));
  return { asset, spendable: await amount };
}

/**
 * Checks, plans, asks and sends, in this order, so nothing is signed before the user agrees.
 * Failures on the way come back as `refused` and a declined dialog as `declined`, so the caller
 * can tell them apart without catching errors.
 */
async function confirmSend(chain: Chain, params: ConfirmSendParams): Promise<ConfirmSendAnswer> {
  const { fromAccountId, toAddress: to, amount, assetId, isMax, memo, memoKind, reference } = params;
  try {
    checkAddress(chain, to);
    const [account, asset] = await Promise.all([getAccount(chain, fromAccountId), getAsset(chain, assetId)]);
    const order = { account, asset, to, memo, memoKind, pending: await getPending(account.id) };
    await chain.checkRecipient?.(order);
    // With `isMax` the typed amount is ignored and the chain works out the amount. The cached
    // spendable amount is not used here, so an outdated one cannot decide about a payment.
    const plan = await chain.planPayment({ ...order, amount: isMax ? 'max' : parseTyped(asset, amount) });
    const title = say('send');
    if (!(await confirmPlan(chain, { account, plan, title }))) return { status: 'declined' };
    const { id } = await sendPlan(chain, account, plan, reference);
    return { status: 'submitted', transactionId: id };
  } catch (error) {
    return { status: 'refused', errors: [toFault(chain, error)] };
  } finally {
    // Runs after a declined or refused payment too. It clears all accounts, as amounts from before
    // a payment may no longer hold.
    spendables.clear();
  }
}

type TradeParams = { transaction: string; accountId: string; options?: TradeOptions };
type TradeOptions = {
  /** The maximum that the user gives, as shown on the trade's screen, in the smallest unit of each asset. */
  agreed?: Record<string, string>;
  /** The minimum that must arrive at once. */
  expected?: Record<string, string>;
  /** The decimals that the screen used for the received assets. */
  decimals?: Record<string, number>;
  /** The fee of the whole trade, in coins. */
  fee?: string;
  /** The trade that follows, if this transaction only approves it. */
  permits?: string;
  /** The wallet's own name for the transaction, to ask later whether it was sent. */
  reference?: string;
};

/**
 * The user approved the trade on its screen, so there is no dialog here. Check the service's transaction against what
 * that screen showed.
 */
async function sendTrade(
  chain: Chain,
  { transaction, accountId, options }: TradeParams,
): Promise<WalletMoxelAnswers['signAndSendTransaction']['answer']> {
  const account = await getAccount(chain, accountId);
  const plan = await chain.readTransaction(transaction, account);
  const { agreed, expected = {}, decimals = {}, fee, permits, reference } = options ?? {};
  // Without `agreed` there is nothing to compare with, so the dialog below becomes mandatory. An
  // empty object does count as given, and then agrees to nothing beyond the coin's margin.
  if (agreed) {
    // Parts that the chain could not read cannot be compared with the agreed amounts.
    if (plan.unread?.length) throw new Refusal('invalid', say('unreadable'));
    checkAgreed(chain, plan, agreed, expected);
    checkDecimals(plan, decimals);
    if (fee !== undefined) checkFee(chain, plan, toTokenMinimalUnit(fee, chain.coin.decimals));
    // The following trade is only read here, to judge the permission against it. It is not sent.
    if (permits !== undefined) checkPermission(chain, plan, await chain.readTransaction(permits, account));
  }
  // A trade should not touch other assets. Some routes do pass through them, so the user decides in a dialog.
  const concerned = [chain.coin.id, ...Object.keys({ ...agreed, ...expected })];
  const isExposed = plan.changesDeposit || plan.exposes?.some(({ asset }) => !concerned.includes(asset.id));
  // The dialog is skipped only if the checks above have passed and the plan neither changes a
  // deposit nor exposes an asset outside the trade.
  if ((!agreed || isExposed) && !(await confirmPlan(chain, { account, plan, title: say('sendTransaction') }))) {
    throw declined();
  }
  const { id } = await sendPlan(chain, account, plan, reference);
  spendables.clear();
  return { transactionId: id };
}

/** With wrong decimals a quote could show a hundred tokens where one arrives, and its minimum would still be met. */
function checkDecimals({ receives = [] }: Plan, shown: Record<string, number>): void {
  // If the screen used 6 decimals for an asset with 8, one token of 100,000,000 units would be
  // shown as 100. An asset that is missing from `shown` passes, because its own decimals are the
  // fallback.
  const isFalse = receives.some(({ asset }) => (shown[asset.id] ?? asset.decimals) !== asset.decimals);
  if (isFalse) throw new Refusal('invalid', say('falseAmount'));
}

/**
 * The permission must not move money itself: a service could take the agreed amount with it, and again with the trade.
 */
function checkPermission({ coin }: Chain, { sends, allows }: Plan, trade: Plan): void {
  // True if the trade itself sends something other than the coin to a stated address. The
  // permission may then hold no allowance above zero. Otherwise an allowance is accepted here, as
  // `checkAgreed` has already limited its size.
  const isPayment = trade.sends.some(({ asset, address }) => asset.id !== coin.id && address !== undefined);
  if (sends.length > 0 || (isPayment && allows?.some(({ amount }) => amount > 0n))) {
    throw new Refusal('invalid', say('tooMuch'));
  }
}

/** The shown fee is an estimate and may rise a little. A much higher one is refused. */
function checkFee({ feeMargin = 0n }: Chain, { fee, mostFee = fee }: Plan, shown: bigint): void {
  // With a shown fee of 1,000 and a margin of 200, a fee of 2,200 passes and 2,201 is refused. The
  // plan's highest possible fee is compared if it has one, and otherwise its fee.
  if (mostFee > 2n * shown + feeMargin) throw new Refusal('invalid', say('feeTooHigh'));
}

function checkAgreed(
  { coin, tradeMargin = 0n }: Chain,
  { sends, allows = [], receives = [] }: Plan,
  agreed: Record<string, string>,
  expected: Record<string, string>,
  otherwise = say('tooMuch'),
): void {
  // Adds up all movements of one asset, since a plan can split an amount into parts that would
  // each pass alone.
  const total = (movements: Plan['sends'], id: string) =>
    movements.reduce((sum, { asset, amount }) => (asset.id === id ? sum + amount : sum), 0n);
  // Only the coin has a margin. Tokens must match to the last unit.
  const marginOf = (id: string) => (id === coin.id ? tradeMargin : 0n);
  // An allowance counts as spent, because it can be used later.
  const given = [...sends, ...allows];
  // An asset that was not agreed has a limit of zero. If 100 units of a token were agreed, a send
  // of 60 and an allowance of 50 make 110 and are refused. The limits must be whole numbers, as
  // `BigInt` throws on a text like "1.5".
  const isTooMuch = given.some(({ asset: { id } }) => total(given, id) > BigInt(agreed[id] ?? 0) + marginOf(id));
  // Goes through the expected assets, so one that does not arrive counts as zero and fails, while
  // additional ones are ignored. With a margin of 50, an expected 1,000 of the coin is met by 950.
  const isTooLittle = Object.entries(expected).some(
    ([id, least]) => total(receives, id) + marginOf(id) < BigInt(least),
  );
  if (isTooMuch || isTooLittle) throw new Refusal('invalid', otherwise);
}

/** A site could change what its program does while the dialog is open. Small price changes are accepted. */
function checkStillSo(chain: Chain, now: Plan, shown: Plan): void {
  // A warning that the dialog has already shown may come again. A new one is something the user
  // has not seen.
  if (now.unread?.some((warning) => !shown.unread?.includes(warning))) throw new Refusal('invalid', say('changed'));
  // For 1,000 shown, up to 1,010 may leave and at least 900 must arrive. The division rounds down,
  // so a total below 100 units may not grow at all, apart from the coin's margin in `checkAgreed`.
  const agreed = sumUp([...shown.sends, ...(shown.allows ?? [])], (amount) => amount + amount / 100n);
  const expected = sumUp(shown.receives ?? [], (amount) => amount - amount / 10n);
  checkAgreed(chain, now, agreed, expected, say('changed'));
}

function sumUp(movements: Plan['sends'], bound: (amount: bigint) => bigint): Record<string, string> {
  const totals: Record<string, bigint> = {};
  // The bound is applied to the total and not to each movement, which would round each part: two
  // sends of 50 give a limit of 101, but 50 with one percent stays 50, and twice that is only 100.
  for (const { asset, amount } of movements) totals[asset.id] = (totals[asset.id] ?? 0n) + amount;
  return Object.fromEntries(Object.entries(totals).map(([id, total]) => [id, `${bound(total)}`]));
}

type SiteRequestParams = {
  id: string;
  account: string;
  origin: string;
  /** Set for an app on another device, whose origin is only the id of a connection. */
  originMetadata?: { selfReportedOrigin: string } | null;
  request: { method: string; params?: Json };
};

async function answerSite(chain: Chain, { id: requestId, account: id, ...call }: SiteRequestParams) {
  const { origin, originMetadata, request } = call;
  // Keyring requests do not set the language on their way in, so it is set here, before any text
  // for the user is made.
  setLanguage(await ask<string>('moxel_getLocale'));
  const account = await getAccount(chain, id);
  const { method, params = {} } = request;
  if (!Object.hasOwn(chain.siteMethods, method)) throw new Error(`This Moxel has no method "${method}"`);
  // An empty name falls back to the origin as well, so that the dialog does not name nobody.
  const name = originMetadata?.selfReportedOrigin || origin;
  const asker = { name, isRemote: Boolean(originMetadata), requestId };
  // The chain's method gives either a finished answer, which is returned without a dialog, or a
  // message or transaction that `fulfil` puts before the user.
  const wanted = await chain.siteMethods[method]!({ account, origin: asker.name, params });
  if (wanted.kind === 'answer') return { pending: false, result: wanted.result };
  return { pending: false, result: await fulfil(chain, account, asker, wanted) };
}

async function fulfil(
  chain: Chain,
  account: ChainAccount,
  asker: Asker,
  wanted: Exclude<SiteRequest, { kind: 'answer' }>,
): Promise<Json> {
  switch (wanted.kind) {
    case 'message': {
      const { text, sign } = wanted;
      const warning = checkMessage(text, asker.name);
      if (!(await confirmMessage(chain, { account, text, asker, warning }))) throw declined();
      // The key is requested only after the user agreed, and is handed to the chain's `sign`
      // function.
      return withKey(chain, account, sign);
    }
    case 'transaction': {
      const { plan, isSent, answer, readAgain } = wanted;
      const title = say(isSent ? 'sendTransaction' : 'signTransaction');
      // With `asker` the dialog names the site and marks received assets that are not listed.
      if (!(await confirmPlan(chain, { account, plan, title, asker }))) throw declined();
      // Must come after the dialog, because it covers the time in which that was open. The new
      // reading is only compared: what is signed below is the plan that the user saw.
      if (readAgain) checkStillSo(chain, await readAgain(), plan);
      return answer(isSent ? await sendPlan(chain, account, plan) : await signPlan(chain, account, plan));
    }
  }
}

/**
 * 4001 is the code for a request that the user rejected in EIP-1193, the standard for wallet
 * providers. This is a function so that each rejection gets an error with its own stack.
 */
const declined = () => Object.assign(new Error('User rejected the request.'), { code: 4001 });
