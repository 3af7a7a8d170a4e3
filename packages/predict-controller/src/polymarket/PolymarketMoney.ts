import { type Hex, isHex, isSameAddress, toChecksumAddress, toHex } from '@nembra/primitives';
import { type NestedTransaction, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { NothingToClaimError, PREDICT_ERROR_CODES } from '../errors';
import type { PredictAccountState, PredictPositionRecord } from '../types/account';
import type {
  ClaimPreparation,
  PredictMoneyProvider,
  PublishClaimParams,
  SignedWithdraw,
  WithdrawPreparation,
} from '../types/provider';
import type { PredictSigner } from '../types/signer';
import { callPolygon, encodeErc20Transfer, getRawBalance, isSmartContractAddress } from './chain';
import { encodeClaim, planClaim } from './claims';
import { MATIC_CONTRACTS_V2, POLYGON_CHAIN_ID_HEX, POLYGON_MAINNET_CHAIN_ID } from './contracts';
import {
  type DepositWalletBatch,
  syncDepositWalletCollateralBalanceAllowance,
  waitForDepositWalletDeployed,
} from './depositWallet';
import { resolveDepositWalletAddress } from './depositWalletAddress';
import { PolymarketOrders, toSafeTransaction } from './PolymarketOrders';
import { log, reportFailure } from './platform';
import { buildUnwrapCalls, buildWrapCalls, type WalletCall } from './ramps';
import {
  computeProxyAddress,
  getDeployProxyWalletTransaction,
  getSafeTransactionCallData,
  getSafeTransferAmount,
  getSafeTransferAmountRaw,
  joinSafeTransactions,
} from './safe';

/** Enough for a Safe wallet to unwrap its money and send it. */
export const SAFE_EXEC_GAS_LIMIT = 600_000;

const DEPOSIT_TYPES: readonly (string | undefined)[] = [
  TransactionType.predictDeposit,
  TransactionType.predictDepositAndOrder,
];

type BatchFollowing = Pick<DepositWalletBatch, 'onHandedOver' | 'onSigned'>;
type OwnedTransaction = { transactionMeta: TransactionMeta; signer: PredictSigner };

/** The calls of a transaction with their types, also for a single call. */
export const listCalls = ({ nestedTransactions, txParams, type }: TransactionMeta): NestedTransaction[] =>
  nestedTransactions?.length
    ? nestedTransactions
    : [{ to: txParams.to, data: txParams.data, type } as NestedTransaction];

/** Moves money into an owner's trading wallet and out of it. */
export abstract class PolymarketMoney extends PolymarketOrders implements PredictMoneyProvider {
  /** Returns the trading wallet and the calls of a deposit, which deploy the wallet first if necessary. */
  async prepareDeposit({ signer }: { signer: PredictSigner }) {
    const wallet = await this.getAccountState({ ownerAddress: signer.address });
    const isMissing = wallet.walletType === 'safe' && !(await isSmartContractAddress(wallet.address));
    const deployment = isMissing ? [await getDeployProxyWalletTransaction({ signer })] : [];
    return {
      predictAddress: wallet.address,
      transactions: [
        ...deployment,
        {
          params: {
            to: this.protocol.collateral.tradingToken,
            data: encodeErc20Transfer({ to: wallet.address, value: 0n }),
          },
        },
      ],
    };
  }

  async getDepositWalletDepositTransaction(
    transactionMeta: TransactionMeta,
  ): Promise<{ ownerAddress: Hex; depositWalletAddress: Hex } | undefined> {
    const { from } = transactionMeta.txParams;
    const recipient = this.#findDepositRecipient(transactionMeta);
    if (!from || !recipient) return undefined;
    const ownerAddress = toChecksumAddress(from) as Hex;
    const depositWalletAddress = await resolveDepositWalletAddress({ ownerAddress });
    return isSameAddress(recipient, depositWalletAddress) ? { ownerAddress, depositWalletAddress } : undefined;
  }

  #findDepositRecipient(transactionMeta: TransactionMeta): Hex | undefined {
    const deposits = listCalls(transactionMeta).filter(({ type }) => DEPOSIT_TYPES.includes(type));
    const [deposit] = deposits;
    const isDeposit = deposits.length === 1 && isSameAddress(deposit?.to ?? '', this.protocol.collateral.tradingToken);
    return isDeposit ? getErc20TransferRecipient(deposit?.data) : undefined;
  }

  /** Stops a deposit to a wallet that is not deployed, or that is no longer the owner's. */
  async beforePublishDepositWalletDeposit({
    transactionMeta,
    getSigner,
  }: {
    transactionMeta: TransactionMeta;
    getSigner: (address: Hex) => PredictSigner;
  }): Promise<true> {
    const deposit = await this.getDepositWalletDepositTransaction(transactionMeta);
    if (!deposit) {
      const recipient = this.#findDepositRecipient(transactionMeta);
      // Until an owner's wallet is deployed, its address can change.
      if (recipient && !isSameAddress(recipient, computeProxyAddress(transactionMeta.txParams.from))) {
        throw new Error(PREDICT_ERROR_CODES.DEPOSIT_FAILED);
      }
      return true;
    }
    try {
      await this.ensureDepositWalletReady({ ...deposit, protocol: this.protocol, getSigner });
      // The node that reported the wallet may be wrong, so the relayer has to know it too.
      await waitForDepositWalletDeployed({ walletAddress: deposit.depositWalletAddress });
      return true;
    } catch (error) {
      const extras = { operation: 'deposit_wallet_preflight', walletType: 'deposit-wallet' };
      const { ownerAddress: from, depositWalletAddress } = deposit;
      const reason = error instanceof Error ? error.message : 'Unknown error';
      const details = { ...extras, from, depositWalletAddress, error: reason };
      log('PolymarketProvider: Deposit wallet preflight failed', details);
      reportFailure('beforePublishDepositWalletDeposit', error, extras);
      throw error;
    }
  }

  async syncDepositWalletBalanceAllowanceForDepositTransaction({
    transactionMeta,
    signer,
  }: OwnedTransaction): Promise<void> {
    this.noteMoneyMoved({ ownerAddress: signer.address });
    if (await this.getDepositWalletDepositTransaction(transactionMeta)) await this.#syncBalanceAllowance(signer);
  }

  async syncDepositWalletBalanceAllowanceForSignerIfNeeded({ signer }: { signer: PredictSigner }): Promise<void> {
    const { walletType } = await this.getAccountState({ ownerAddress: signer.address });
    if (walletType === 'deposit-wallet') await this.#syncBalanceAllowance(signer);
  }

  /** Optional: the venue also updates its record of the balance with each order. */
  async #syncBalanceAllowance(signer: PredictSigner): Promise<void> {
    const apiKey = await this.getKnownApiKey(signer.address);
    if (!apiKey) return;
    const { protocol } = this;
    await syncDepositWalletCollateralBalanceAllowance({ protocol, signerAddress: signer.address, apiKey });
  }

  /** Prepares the transaction that the user confirms as the claim. */
  async prepareClaim({
    positions,
    signer,
  }: {
    positions: readonly PredictPositionRecord[];
    signer: PredictSigner;
  }): Promise<ClaimPreparation> {
    try {
      if (positions.length === 0) throw new NothingToClaimError();
      if (!signer.address) throw new Error('Signer address is required for claim');
      const wallet = await this.getAccountState({ ownerAddress: signer.address });
      const { outcomeIds, ...transaction } = await this.#buildClaimTransaction({ signer, positions, wallet });
      return { chainId: POLYGON_MAINNET_CHAIN_ID, transactions: [transaction], outcomeIds };
    } catch (error) {
      const { message, stack } = error instanceof Error ? error : { message: 'Unknown error', stack: undefined };
      const timestamp = new Date().toISOString();
      log('PolymarketProvider: prepareClaim failed', { error: message, errorStack: stack, timestamp });
      throw error;
    }
  }

  async #buildClaimTransaction({
    signer,
    positions,
    wallet,
  }: {
    signer: PredictSigner;
    positions: readonly PredictPositionRecord[];
    wallet: PredictAccountState;
  }) {
    await this.bringShares({ signer, wallet, tokenIds: positions.map(({ outcomeTokenId }) => outcomeTokenId) });
    const { calls, outcomeIds } = await planClaim({ wallet: wallet.address, positions });
    const type = TransactionType.predictClaim;
    if (wallet.walletType === 'safe') {
      const txn = joinSafeTransactions(calls.map(toSafeTransaction));
      const data = await getSafeTransactionCallData({ signer, safeAddress: wallet.address, txn });
      return { params: { to: wallet.address, data }, type, outcomeIds };
    }
    // A placeholder: the relayer sends the real claim. Sent by the owner, who holds no shares, this call would do
    // nothing.
    const data = encodeClaim(positions[0]!.outcomeId as Hex, false);
    return { params: { to: MATIC_CONTRACTS_V2.conditionalTokens as Hex, data }, type, outcomeIds };
  }

  async beforeSignClaim({
    transactionMeta,
    signer,
    positions,
  }: PublishClaimParams): Promise<{ updateTransaction(transaction: TransactionMeta): void } | undefined> {
    if (positions.length === 0) throw new Error('No claimable positions found for claim signing');
    const wallet = await this.getAccountState({ ownerAddress: signer.address });
    if (wallet.walletType !== 'deposit-wallet') return undefined;
    // Rejects when the positions were claimed from another device in the meantime.
    await planClaim({ wallet: wallet.address, positions });
    log('PolymarketProvider: Deposit wallet claim beforeSign', {
      operation: 'deposit_wallet_claim_before_sign',
      walletType: 'deposit-wallet',
      signerAddress: signer.address,
      depositWalletAddress: wallet.address,
      transactionId: transactionMeta.id,
      positionCount: positions.length,
    });
    return { updateTransaction: leaveToRelayer };
  }

  /** Signs the claim of a Safe wallet again if its call can no longer run, because another call has used its nonce. */
  async renewClaim({
    transactionMeta,
    signer,
    positions,
  }: PublishClaimParams): Promise<{ to: Hex; data: Hex } | undefined> {
    const { data, to } = transactionMeta.txParams;
    const canRun = await callPolygon(to as Hex, data as Hex).then(
      () => true,
      () => false,
    );
    if (canRun) return undefined;
    const wallet = await this.getAccountState({ ownerAddress: signer.address });
    if (!isSameAddress(to ?? '', wallet.address)) throw new Error('The claim is not one of the wallet that trades');
    return (await this.#buildClaimTransaction({ signer, positions, wallet })).params;
  }

  /** Claims from a deposit wallet through the relayer. Without a hash, the transaction itself has to be sent. */
  async publishClaim({
    signer,
    positions,
    ...following
  }: PublishClaimParams & BatchFollowing): Promise<{ transactionHash?: Hex }> {
    const { address: walletAddress, walletType } = await this.getAccountState({ ownerAddress: signer.address });
    if (walletType !== 'deposit-wallet') return {};
    const { calls, payout } = await planClaim({ wallet: walletAddress, positions });
    const { legacyUsdceToken: tokenAddress } = this.protocol.collateral;
    // In a deposit wallet, the venue only counts pUSD.
    const amount = payout + (await getRawBalance({ address: walletAddress, tokenAddress }));
    const wrap = amount > 0n ? buildWrapCalls({ recipient: walletAddress, amount }) : [];
    const batch = { signer, walletAddress, calls: [...calls, ...wrap], isFollowed: true };
    return { transactionHash: await this.runFromDepositWallet({ ...following, ...batch }) };
  }

  confirmClaim({ positions, signer }: { positions: readonly PredictPositionRecord[]; signer: PredictSigner }): void {
    this.noteMoneyMoved({ ownerAddress: signer.address });
    for (const { id: positionId, outcomeTokenId, marketId } of positions) {
      this.removeOptimisticPosition({ address: signer.address, positionId, outcomeTokenId, marketId });
    }
    this.syncDepositWalletBalanceAllowanceForSignerIfNeeded({ signer }).catch((error) => {
      const operation = 'deposit_wallet_claim_balance_allowance_sync';
      log('PolymarketProvider: Deposit wallet claim balance-allowance sync failed', { operation, error });
      reportFailure('confirmClaim', error, { operation, walletType: 'deposit-wallet' });
    });
  }

  /** A transfer to the owner whose amount the user sets. Pays in USDC.e, which other services accept. */
  async prepareWithdraw({ signer }: { signer: PredictSigner }): Promise<WithdrawPreparation> {
    if (!signer.address) throw new Error('Signer address is required');
    const { address: predictAddress } = await this.getKnownAccountState(signer.address);
    return {
      chainId: POLYGON_CHAIN_ID_HEX,
      transaction: {
        params: {
          to: this.protocol.collateral.legacyUsdceToken,
          data: encodeErc20Transfer({ to: signer.address, value: 0n }),
          gas: toHex(SAFE_EXEC_GAS_LIMIT),
        },
        type: TransactionType.predictWithdraw,
      },
      predictAddress,
    };
  }

  /** Signs a withdrawal of the confirmed amount. `to` is set for a call of a Safe wallet. */
  async signWithdraw({ callData, signer }: { callData: string; signer: PredictSigner }): Promise<SignedWithdraw> {
    if (!signer.address) throw new Error('Signer address is required');
    const amount = getSafeTransferAmount(callData);
    const { address: safeAddress, walletType } = await this.getKnownAccountState(signer.address);
    if (walletType === 'deposit-wallet') return { callData: callData as Hex, amount, walletType };
    const needed = getSafeTransferAmountRaw(callData);
    await this.bringMoneyToSafe({ signer, safeAddress, needed });
    const legacyBalance = await this.getLegacyUsdceBalance({ safeAddress });
    const calls = buildPayout({ recipient: signer.address, amount: needed, legacyBalance });
    const txn = joinSafeTransactions(calls.map(toSafeTransaction));
    const signed = await getSafeTransactionCallData({ signer, safeAddress, txn });
    return { callData: signed, to: safeAddress, amount, walletType };
  }

  /** Withdraws from a deposit wallet through the relayer. */
  async publishWithdraw({
    callData,
    signer,
    ...following
  }: { callData: string; signer: PredictSigner } & BatchFollowing): Promise<{
    transactionHash?: Hex;
  }> {
    const { address: walletAddress, walletType } = await this.getAccountState({ ownerAddress: signer.address });
    if (walletType !== 'deposit-wallet') return {};
    const amount = getSafeTransferAmountRaw(callData);
    if (amount === 0n) throw new Error('Nothing is to be withdrawn');
    await this.bringMoneyForWithdraw({ signer, amount });
    const { legacyUsdceToken: tokenAddress } = this.protocol.collateral;
    const legacyBalance = await getRawBalance({ address: walletAddress, tokenAddress });
    const calls = buildPayout({ recipient: signer.address, amount, legacyBalance });
    const batch = { signer, walletAddress, calls, isFollowed: true };
    return { transactionHash: await this.runFromDepositWallet({ ...following, ...batch }) };
  }

  /** Moves money from the owner's Safe wallet to the deposit wallet if the withdrawal needs it. */
  async bringMoneyForWithdraw({ signer, amount: needed }: { signer: PredictSigner; amount: bigint }): Promise<void> {
    const { address: walletAddress, walletType } = await this.getKnownAccountState(signer.address);
    if (walletType !== 'deposit-wallet') return;
    await this.ensureDepositWalletReady({
      ownerAddress: signer.address,
      depositWalletAddress: walletAddress,
      protocol: this.protocol,
      getSigner: () => signer,
    });
    await this.bringMoneyToDepositWallet({ signer, walletAddress, needed });
  }
}

/** Has the relayer send the transaction: the owner needs neither gas nor a nonce. */
export function leaveToRelayer(transaction: TransactionMeta): void {
  transaction.isExternalSign = true;
  delete transaction.selectedGasFeeToken;
  transaction.isGasFeeTokenIgnoredIfBalance = false;
  delete transaction.txParams.nonce;
}

/** Pays in USDC.e: first what the wallet holds, then pUSD that is unwrapped. */
function buildPayout({
  recipient,
  amount,
  legacyBalance,
}: {
  recipient: Hex;
  amount: bigint;
  legacyBalance: bigint;
}): WalletCall[] {
  const direct = amount < legacyBalance ? amount : legacyBalance;
  const rest = amount - direct;
  const transfer = {
    to: MATIC_CONTRACTS_V2.legacyCollateral as Hex,
    data: encodeErc20Transfer({ to: recipient, value: direct }),
  };
  return [...(direct > 0n ? [transfer] : []), ...(rest > 0n ? buildUnwrapCalls({ recipient, amount: rest }) : [])];
}

export function getErc20TransferRecipient(data: string | undefined): Hex | undefined {
  if (!data?.toLowerCase().startsWith('0xa9059cbb') || data.length < 74) return undefined;
  const recipient = `0x${data.slice(34, 74)}`;
  return isHex(recipient) ? recipient : undefined;
}
