import { noteBalance, sumArrivals } from '@nembra/network-controller';
import { type Hex, isSameAddress, safeToChecksumAddress, toHex, toTokenMinimalUnit } from '@nembra/primitives';
import {
  type LapseReason,
  NoLongerDueError,
  type TransactionParams,
  TransactionType,
  WalletDevice,
} from '@nembra/transaction-controller';
import { setFiatSellActionId, setFiatSellTxHash, updateFiatOrder } from '~/actions/fiatOrders';
import { NATIVE_ADDRESS } from '~/constants/on-ramp';
import { RAMPS_SEND } from '~/constants/origins';
import { NATIVE_DECIMALS } from '~/constants/tokens';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { startScreening } from '~/core/SecurityAlerts';
import type { AggregatorFiatOrder } from '~/reducers/fiatOrders';
import { getOrderById } from '~/selectors/fiatOrders';
import { flushSlices } from '~/store/persistSlices';
import { findNetworkClientId, getProviderByChainId } from '~/util/networks';
import { getEvmHexChainId } from '~/util/ramps';
import { addTransaction } from '~/util/transaction-controller';
import { generateTransferData } from '~/util/transactions';
import { aggregatorOrderToFiatOrder } from '../fiatOrders/aggregatorOrders';
import { SDK } from '../SDK';
import { getSalePayment } from './getSalePayment';

/** Why nothing was sent. `changed`: the order's terms differ from what the user has seen. */
export type SaleObstacle =
  'already_sent' | 'changed' | 'no_network' | 'not_waiting' | 'unclear' | 'unreachable' | 'unusable';

export class SaleError extends Error {
  override readonly name = 'SaleError';

  constructor(readonly obstacle: SaleObstacle) {
    super(`The crypto of a sale was not sent: ${obstacle}`);
  }
}

/** Shows the transaction while `add` creates it. It may return without calling `add`. */
type Confirm = (add: () => Promise<void>) => Promise<void>;

const underWay = new Set<string>();

/**
 * Sends the crypto of a sale to the buyer: the exact amount, and only once. Resolves with the hash, or with undefined
 * if another call is sending it at this moment. Throws a `SaleError`, or the transaction's own error.
 */
export async function sendSaleTransaction(orderId: string, confirm: Confirm): Promise<string | undefined> {
  if (underWay.has(orderId)) return undefined;
  underWay.add(orderId);
  try {
    return await send(orderId, confirm);
  } finally {
    underWay.delete(orderId);
  }
}

async function send(orderId: string, confirm: Confirm): Promise<string | undefined> {
  const shown = readSale(orderId);
  await requireUnsent(shown);
  const fresh = await readAgain(shown);
  if (fresh.data.status !== 'CREATED') throw new SaleError('not_waiting');
  if (getTerms(fresh) !== getTerms(shown) || !paysAsShown(fresh, shown)) throw new SaleError('changed');
  const { amount, chainId, networkClientId, params, token, to } = await buildTransaction(fresh);
  const { provider } = EngineHolder.context.NetworkController.getNetworkClientById(networkClientId);
  const deposit = { provider, account: to, token };
  const own = { provider, account: params.from, token };
  const countSent = () => provider.request({ method: 'eth_getTransactionCount', params: [own.account, 'latest'] });
  const [note, ownNote, sentBefore] = await Promise.all([noteBalance(deposit), noteBalance(own), countSent()]).catch(
    () => Promise.reject(new SaleError('unreachable')),
  );
  // Anybody can pay into the buyer's address, and coins do not tell who has sent them. The account has, if it has sent
  // a transaction since. A relay sends its own one, but then the account has less.
  const isPaid = async () => {
    if ((await sumArrivals({ ...deposit, note })) < amount) return false;
    if (token !== NATIVE_ADDRESS) return (await sumArrivals({ ...deposit, note, payer: own.account })) >= amount;
    return (await countSent()) !== sentBefore || -(await sumArrivals({ ...own, note: ownNote })) >= amount;
  };
  // Another phone with the same account may have the same sale open, and the buyer learns of the payment later than
  // the chain.
  const lookAgain = async () => {
    const now = await readAgain(shown);
    if (now.data.status === 'UNKNOWN') throw new SaleError('unreachable');
    if (now.data.status !== 'CREATED') throw new NoLongerDueError(PAID.includes(now.data.status) ? 'paid' : 'ended');
    if (getTerms(now) !== getTerms(shown) || !paysAsShown(now, shown)) throw new NoLongerDueError('changed');
    if (await isPaid()) throw new NoLongerDueError('paid');
  };

  const actionId = crypto.randomUUID();
  const { dispatch } = ReduxService.store;
  let result: Promise<string> | undefined;
  await confirm(async () => {
    // Stored before anything is sent, so that the order still knows its transaction after the app was killed.
    dispatch(setFiatSellActionId(orderId, actionId));
    await flushSlices();
    const request = { id: 1, jsonrpc: '2.0', method: 'eth_sendTransaction', origin: RAMPS_SEND, params: [params] };
    const { securityAlertId } = startScreening(request, { chainId, networkClientId, txParams: params });
    ({ result } = await addTransaction(params, {
      actionId,
      deviceConfirmedOn: WalletDevice.QX_MOBILE,
      isInternal: true,
      lookAgain,
      networkClientId,
      origin: RAMPS_SEND,
      securityAlertResponse: { securityAlertId },
      type: params.data ? TransactionType.tokenMethodTransfer : TransactionType.simpleSend,
    }));
    // It may reject before anything awaits it.
    result.catch(() => {});
  });
  const hash = await result?.catch((error) => {
    const obstacle = error instanceof NoLongerDueError && OBSTACLES[error.code];
    throw obstacle ? new SaleError(obstacle) : error;
  });
  if (hash) dispatch(setFiatSellTxHash(orderId, hash));
  return hash;
}

const PAID: readonly unknown[] = ['PENDING', 'COMPLETED'];

const OBSTACLES: Partial<Record<LapseReason, SaleObstacle>> = {
  paid: 'already_sent',
  ended: 'not_waiting',
  changed: 'changed',
};

/** Copies the state of the sale's transaction to the order, because the transaction's record may be erased later. */
export function noteSaleTransaction(orderId: string): void {
  const order = getOrderById(ReduxService.store.getState(), orderId);
  if (!order?.sellActionId) return;
  const { hash, status } = getSalePayment(order, getTransactions());
  if (status === 'sent' && hash && hash !== order.sellTxHash) {
    ReduxService.store.dispatch(setFiatSellTxHash(orderId, hash));
  }
}

function readSale(orderId: string): AggregatorFiatOrder {
  const order = getOrderById(ReduxService.store.getState(), orderId);
  if (order?.provider !== 'AGGREGATOR' || order.orderType !== 'SELL') throw new SaleError('unusable');
  return order;
}

async function requireUnsent(order: AggregatorFiatOrder): Promise<void> {
  const { status, transaction, hash } = getSalePayment(order, getTransactions());
  if (status === 'open') return;
  if (status !== 'unclear') throw new SaleError('already_sent');
  const provider = transaction && getProviderByChainId(transaction.chainId);
  const known = await provider
    ?.request({ method: 'eth_getTransactionByHash', params: [hash] })
    .catch(() => Promise.reject(new SaleError('unclear')));
  if (known || !provider) throw new SaleError('already_sent');
}

async function readAgain(order: AggregatorFiatOrder): Promise<AggregatorFiatOrder> {
  const answer = await SDK.orders()
    .then((orders) => orders.getSellOrder(order.id, order.account))
    .catch(() => undefined);
  if (answer?.id !== order.id || answer.orderType !== 'SELL') throw new SaleError('unreachable');
  const fresh = { ...aggregatorOrderToFiatOrder(answer), account: order.account };
  if (answer.status !== 'UNKNOWN') ReduxService.store.dispatch(updateFiatOrder(fresh));
  return fresh;
}

/** The terms that decide what is sent, where to, and how the user is paid for it. */
function getTerms({ account, data }: AggregatorFiatOrder): string {
  const { cryptoAmount, cryptoCurrency, depositWallet, fiatCurrency, paymentMethod } = data;
  const { address, decimals, network, symbol } = cryptoCurrency;
  const sent = [account, String(cryptoAmount), address, decimals, network.chainId, symbol, depositWallet];
  return JSON.stringify([...sent, fiatCurrency.id, paymentMethod.id]);
}

/** The price moves while the user reads. A change of up to one percent is accepted. */
const TOLERATED_LOSS = 0.01;

/** The confirmation only shows what is sent, so the user would not notice a lower payout there. */
const paysAsShown = (fresh: AggregatorFiatOrder, shown: AggregatorFiatOrder): boolean =>
  Number(fresh.data.fiatAmount) >= Number(shown.data.fiatAmount) * (1 - TOLERATED_LOSS);

async function buildTransaction({ account, data }: AggregatorFiatOrder) {
  const { cryptoAmount, cryptoCurrency, depositWallet, walletAddress } = data;
  const chainId = getEvmHexChainId(cryptoCurrency.network.chainId);
  const networkClientId = chainId && findNetworkClientId(chainId);
  if (!chainId || !networkClientId) throw new SaleError('no_network');
  const [from, to] = [safeToChecksumAddress(walletAddress), safeToChecksumAddress(depositWallet)];
  const token = safeToChecksumAddress(cryptoCurrency.address);
  const isUsable = from && to && token && isSameAddress(from, account) && !isSameAddress(from, to);
  if (!isUsable || to === NATIVE_ADDRESS) throw new SaleError('unusable');

  const isCoin = token === NATIVE_ADDRESS;
  const decimals = isCoin ? NATIVE_DECIMALS : await readDecimals(token, networkClientId);
  // With the provider's decimals alone, the wallet could send a trillion times too much.
  if (decimals !== cryptoCurrency.decimals) throw new SaleError('unusable');
  const amount = readAmount(cryptoAmount, decimals);
  const params: TransactionParams = isCoin
    ? { from, to, value: toHex(amount), chainId }
    : {
        from,
        to: token,
        value: '0x0',
        data: generateTransferData('transfer', { toAddress: to, amount: toHex(amount) }),
      };
  return { amount, chainId, networkClientId, params, to, token };
}

function readAmount(amount: number | string, decimals: number): bigint {
  let units = 0n;
  try {
    units = toTokenMinimalUnit(amount, decimals);
  } catch {
    // The provider's amount has more decimals than the token, so it cannot be sent exactly.
  }
  if (units <= 0n) throw new SaleError('unusable');
  return units;
}

const readDecimals = (token: Hex, networkClientId: string) =>
  EngineHolder.context.AssetsContractController.getERC20TokenDecimals(token, networkClientId).catch(() =>
    Promise.reject(new SaleError('unreachable')),
  );

const getTransactions = () => EngineHolder.context.TransactionController.state.transactions;
