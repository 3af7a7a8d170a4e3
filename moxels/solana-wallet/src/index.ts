import {
  type Asset,
  type Chain,
  say as coreSay,
  createWalletMoxel,
  fetchTokenNames,
  Refusal,
  type Services,
  toFigure,
} from '@nembra/chain-moxel';
import {
  type CaipAssetType,
  getNativeAssetForChainId,
  isSolanaAddress,
  type Json,
  SolAccountType,
  SolScope,
} from '@nembra/primitives';
import { ed25519 } from '@noble/curves/ed25519';
import { utf8ToBytes } from '@noble/hashes/utils';
import { COIN_STEPS, fetchBalance, planPayment } from './planPayment';
import { fetchPriority, getPriorityFee } from './priority';
import { readHistory } from './readHistory';
import { readTransaction } from './readTransaction';
import { CONFIRMED, createRpc, RpcError, type WithContext } from './rpc';
import { createSiteMethods } from './siteMethods';
import { createSpendingMethods } from './spending';
import { say } from './texts';
import { findTokenAccounts, readAccounts, readMint } from './tokenAccounts';
import {
  BASE_FEE,
  decodeTransaction,
  encodeBase58,
  fetchLifetime,
  isFinished,
  isLasting,
  renewTransaction,
  signTransaction,
} from './transactions';

const scope = SolScope.Mainnet;
const { assetId, ...description } = getNativeAssetForChainId(scope);
const coin: Asset = { id: assetId, ...description };
/** The transaction fails in the simulation, has a wrong signature, or is invalid. */
const FINAL_REFUSALS = [-32002, -32003, -32602];
type Status = { err: unknown; confirmationStatus: 'processed' | 'confirmed' | 'finalized' | null } | null;

function createSolana({ nodeUrl }: Services): Chain {
  const rpc = createRpc(nodeUrl);
  const chain: Chain = {
    scope,
    name: 'Solana',
    coin,
    accountType: SolAccountType.DataAccount,
    curve: 'ed25519',
    getPath: (groupIndex) => ['m', "44'", "501'", `${groupIndex}'`, "0'"],
    toAddress: encodeBase58,
    isAddress: isSolanaAddress,
    siteMethods: createSiteMethods((text, account) => chain.readTransaction(text, account)),
    clientMethods: createSpendingMethods(() => chain, rpc),
    protocolMethods: {
      getMinimumBalanceForRentExemption: (params) =>
        rpc<Json>('getMinimumBalanceForRentExemption', ...(Array.isArray(params) ? params : [0])),
    },

    async isUsed(address) {
      // An unhandled rejection would end the Moxel, with any payment that it is sending.
      const [balance, signatures] = await Promise.all([
        fetchBalance(rpc, address),
        rpc<unknown[]>('getSignaturesForAddress', address, { ...CONFIRMED, limit: 1 }),
      ]);
      return balance > 0n || signatures.length > 0;
    },
    async fetchBalances(address) {
      const [coins, held] = await Promise.all([fetchBalance(rpc, address), findTokenAccounts(rpc, address)]);
      const balances = new Map<CaipAssetType, bigint>([[coin.id, coins]]);
      for (const { mint, amount } of held) {
        const id: CaipAssetType = `${scope}/token:${mint}`;
        balances.set(id, (balances.get(id) ?? 0n) + amount);
      }
      return balances;
    },
    async fetchAssets(ids) {
      const mints = ids.map((id) => id.slice(id.lastIndexOf(':') + 1));
      const [infos, names] = await Promise.all([
        readAccounts(rpc, mints),
        // A token without a name is still listed with its balance.
        fetchTokenNames(ids).catch(() => new Map<string, { symbol: string; name: string }>()),
      ]);
      return ids.flatMap((id, index): Asset[] => {
        const mint = readMint(infos[index] ?? null);
        // A token that exists only once and cannot be divided is a collectible.
        if (!mint || (mint.decimals === 0 && mint.supply <= 1n)) return [];
        const short = `${mints[index]!.slice(0, 4)}…${mints[index]!.slice(-4)}`;
        return [{ id, decimals: mint.decimals, symbol: short, name: short, ...names.get(id) }];
      });
    },
    fetchTransactions: (account, page) => readHistory(chain, rpc, account, page),

    async fetchSpendable({ account, asset }) {
      const [coins, price] = await Promise.all([
        fetchBalance(rpc, account.address),
        fetchPriority(rpc, [account.address]),
      ]);
      const fee = BigInt(BASE_FEE) + getPriorityFee(price, COIN_STEPS);
      if (asset.id === coin.id) return coins > fee ? coins - fee : 0n;
      if (coins < fee) {
        throw new Refusal(
          'insufficient-for-fee',
          coreSay('insufficientForFee', { fee: toFigure(coin, fee), symbol: coin.symbol }),
        );
      }
      return (await chain.fetchBalances(account.address)).get(asset.id) ?? 0n;
    },
    tradeMargin: 5_000_000n,
    planPayment: (order) => planPayment(rpc, order, coin),
    readTransaction: (text, account) => readTransaction(chain, rpc, text, account),
    async renew(plan) {
      const lifetime = await fetchLifetime(rpc);
      const unsigned = renewTransaction(plan.unsigned, lifetime);
      const transaction = decodeTransaction(unsigned);
      const validUntil = isLasting(transaction) ? undefined : lifetime.lastValidBlockHeight;
      return { ...plan, unsigned, validUntil, isFinished: isFinished(transaction) };
    },
    async sign(plan, privateKey) {
      return { ...signTransaction(plan.unsigned, privateKey), validUntil: plan.validUntil };
    },
    async broadcast({ text }) {
      try {
        await rpc('sendTransaction', text, { encoding: 'base64', preflightCommitment: 'confirmed' });
      } catch (error) {
        if (!(error instanceof RpcError)) throw error;
        const reason = JSON.stringify([error.message, error.data ?? null]);
        if (/AlreadyProcessed|already been processed/i.test(reason)) return;
        // A lagging node does not know the newest blockhash yet, and a busy one may have passed the transaction on.
        const isLate = /BlockhashNotFound|Blockhash not found/i.test(reason);
        if (isLate || !FINAL_REFUSALS.includes(error.code)) throw error;
        throw new Refusal('invalid', say('refused'));
      }
    },
    async fetchOutcome({ id, validUntil }) {
      const readStatus = async () => {
        const { value } = await rpc<WithContext<Status[]>>('getSignatureStatuses', [id], {
          searchTransactionHistory: true,
        });
        return value[0] ?? null;
      };
      // The height is read first, so that the status includes a transaction in the last possible block.
      const height = await rpc<number>('getBlockHeight', { commitment: 'finalized' });
      const status = await readStatus();
      if (!status) return validUntil !== undefined && height > validUntil ? 'expired' : 'unknown';
      if (status.err) return 'failed';
      return status.confirmationStatus === 'processed' ? 'pending' : 'confirmed';
    },
    signText: (text, privateKey) => encodeBase58(ed25519.sign(utf8ToBytes(text), privateKey)),
  };
  return chain;
}

export const {
  onKeyringRequest,
  onClientRequest,
  onProtocolRequest,
  onCronjob,
  onAssetsLookup,
  onAssetsConversion,
  onAssetHistoricalPrice,
  onAssetsMarketData,
} = createWalletMoxel(createSolana);
