import type { VaultConfig } from '@nembra/money-account-controller';
import type { Hex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { encodeFunctionData, erc20Abi } from 'viem';
import { KUSD_DECIMALS, KUSD_TOKEN_ASSET_ID_BY_CHAIN } from '~/constants/kusd';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectMoneyAccountVaultConfig, selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { getProviderByChainId } from '~/util/networks';
import { calcTokenValue } from '~/util/transactions';
import { tellerAbi } from './vaultAbi';
import {
  getExpectedDepositShares,
  getMoneyAccountDepositAssetAddress,
  getShares,
  getVaultRate,
  type VaultProvider,
} from './vaultReads';

export type MoneyCallParams = { to: Hex; data: Hex; value: Hex };
export type MoneyCall = { params: MoneyCallParams; type: TransactionType };
/** The new call data of one call in a batch. */
export type MoneyAmountUpdate = { nestedTransactionIndex: number; transactionData: Hex };

type Context = { vault: VaultConfig; provider: VaultProvider; chainId: Hex };
type Transaction = Pick<TransactionMeta, 'chainId'>;

const { ROUND_DOWN, ROUND_UP } = BigNumber;

/** Interest raises the price of shares between the quote and the deposit, by far less than this. */
const DEPOSIT_SLIPPAGE_PER_MILLE = 1n;

/**
 * Returns the calls that put kUSD into the savings vault. `amount` is in whole kUSD. The list is empty if no vault is
 * available.
 */
export async function getMoneyAccountDepositTransactionsData(chainId: Hex, amount: string): Promise<MoneyCallParams[]> {
  const context = getContext(chainId);
  return context ? getParams(await buildMoneyAccountDepositBatch(context, toUnits(amount, ROUND_UP))) : [];
}

/**
 * Returns the calls that take kUSD out of the savings vault and pay it to the recipient, by default the selected
 * account.
 */
export async function getMoneyAccountWithdrawTransactionsData(
  chainId: Hex,
  amount: string,
  recipient?: Hex,
): Promise<MoneyCallParams[]> {
  const request = getWithdrawal(chainId, amount, recipient);
  return request ? getParams(await buildMoneyAccountWithdrawBatch(request)) : [];
}

export async function updateMoneyAccountDepositTokenAmount(
  { chainId }: Transaction,
  amount: string,
): Promise<MoneyAmountUpdate[]> {
  const context = getContext(chainId);
  return context ? getUpdates(await buildMoneyAccountDepositBatch(context, toUnits(amount, ROUND_DOWN))) : [];
}

/** Pass the same recipient again, or the money goes to the selected account. */
export async function updateMoneyAccountWithdrawTokenAmount(
  { chainId }: Transaction,
  amount: string,
  recipient?: Hex,
): Promise<MoneyAmountUpdate[]> {
  const request = getWithdrawal(chainId, amount, recipient);
  return request ? getUpdates(await buildMoneyAccountWithdrawBatch(request)) : [];
}

/** Returns the asset id of kUSD in the form that on-ramp providers use. */
export const getMoneyAccountDepositAssetId = (chainId: Hex | undefined): string | undefined =>
  chainId && KUSD_TOKEN_ASSET_ID_BY_CHAIN[chainId.toLowerCase() as Hex];

const getParams = (calls: MoneyCall[]) => calls.map(({ params }) => params);
const getUpdates = (calls: MoneyCall[]): MoneyAmountUpdate[] =>
  calls.map(({ params }, nestedTransactionIndex) => ({ nestedTransactionIndex, transactionData: params.data }));

const toUnits = (amount: string, rounding: BigNumber.RoundingMode) =>
  BigInt(calcTokenValue(amount, KUSD_DECIMALS).toFixed(0, rounding));

function getContext(chainId: Hex): Context | undefined {
  const vault = selectMoneyAccountVaultConfig(ReduxService.store.getState());
  const provider = vault && getProviderByChainId(chainId);
  return provider && { vault, provider, chainId };
}

type Withdrawal = Context & { account: Hex; recipient: Hex; amount: bigint };

function getWithdrawal(chainId: Hex, amount: string, recipient?: Hex): Withdrawal | undefined {
  const state = ReduxService.store.getState();
  const account = selectPrimaryMoneyAccount(state)?.address;
  const receiver = recipient ?? (selectSelectedAccountGroupEvmInternalAccount(state)?.address as Hex | undefined);
  const context = getContext(chainId);
  if (!context || !account || !receiver) return undefined;
  return { ...context, account, recipient: receiver, amount: toUnits(amount, ROUND_UP) };
}

async function buildMoneyAccountDepositBatch(context: Context, amount: bigint): Promise<MoneyCall[]> {
  const { chainId, provider, vault } = context;
  const kusd = await getMoneyAccountDepositAssetAddress(vault, chainId, provider);
  const minimumShares =
    amount === 0n ? 0n : applySlippage(await getExpectedDepositShares(vault, { amount, kusd, provider }));
  // The deposit is a call to the Teller, but the vault contract takes the money.
  const approval = encodeFunctionData({
    abi: erc20Abi,
    functionName: 'approve',
    args: [vault.boringVault, amount],
  });
  const deposit = encodeFunctionData({
    abi: tellerAbi,
    functionName: 'deposit',
    args: [kusd, amount, minimumShares],
  });
  return [
    { params: { to: kusd, data: approval, value: '0x0' }, type: TransactionType.tokenMethodApprove },
    { params: { to: vault.tellerAddress, data: deposit, value: '0x0' }, type: TransactionType.moneyAccountDeposit },
  ];
}

const applySlippage = (shares: bigint) => (shares * (1000n - DEPOSIT_SLIPPAGE_PER_MILLE)) / 1000n;

async function buildMoneyAccountWithdrawBatch({
  account,
  amount,
  chainId,
  provider,
  recipient,
  vault,
}: Withdrawal): Promise<MoneyCall[]> {
  const kusd = await getMoneyAccountDepositAssetAddress(vault, chainId, provider);
  const { minimum, shares } = amount === 0n ? NOTHING : await planRedemption({ account, amount, provider, vault });
  const redemption =
    amount > 0n && shares === 0n
      ? // The Teller refuses to redeem zero shares. If kUSD is enough, a read-only call fills this place in the batch.
        encodeFunctionData({ abi: tellerAbi, functionName: 'accountant' })
      : encodeFunctionData({ abi: tellerAbi, functionName: 'withdraw', args: [kusd, shares, minimum, account] });
  const transfer = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [recipient, amount] });
  return [
    { params: { to: vault.tellerAddress, data: redemption, value: '0x0' }, type: TransactionType.moneyAccountWithdraw },
    { params: { to: kusd, data: transfer, value: '0x0' }, type: TransactionType.tokenMethodTransfer },
  ];
}

const NOTHING = { shares: 0n, minimum: 0n };

/**
 * Returns the shares to redeem. If they are worth less than the amount, kUSD that the account holds outside the vault
 * pays the rest.
 */
async function planRedemption({
  account,
  amount,
  provider,
  vault,
}: Pick<Withdrawal, 'account' | 'amount' | 'provider' | 'vault'>): Promise<{ shares: bigint; minimum: bigint }> {
  const [rate, held] = await Promise.all([getVaultRate(vault, provider), getShares(vault, account, provider)]);
  const needed = getSharesForWithdrawal(amount, rate);
  if (needed <= held) return { shares: needed, minimum: amount - 1n };
  const worth = (held * rate) / ONE_SHARE;
  return { shares: held, minimum: worth > 0n ? worth - 1n : 0n };
}

const ONE_SHARE = 10n ** BigInt(KUSD_DECIMALS);

/** Rounded up: if the shares were worth one unit less than the amount, its transfer would fail. */
export const getSharesForWithdrawal = (amount: bigint, rate: bigint) => (amount * ONE_SHARE + rate - 1n) / rate;
