import { type Asset, type Chain, createWalletMoxel, Refusal, ServiceError, type Services } from '@nembra/chain-moxel';
import { BtcAccountType, BtcScope, getNativeAssetForChainId, isBtcMainnetAddress } from '@nembra/primitives';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import { p2wpkh, Transaction } from '@scure/btc-signer';
import { createNode } from './node';
import { fetchSpendable, finishPlan, planPayment, toScript } from './payments';
import { readHistory } from './readHistory';
import { signText } from './signText';
import { say } from './texts';

const scope = BtcScope.Mainnet;
const { assetId, ...description } = getNativeAssetForChainId(scope);
const coin: Asset = { id: assetId, ...description };

function createBitcoin({ nodeUrl }: Services): Chain {
  const node = createNode(nodeUrl);
  const chain: Chain = {
    scope,
    name: 'Bitcoin',
    coin,
    accountType: BtcAccountType.P2wpkh,
    curve: 'secp256k1',
    getPath: (groupIndex) => ['m', "84'", "0'", `${groupIndex}'`, '0', '0'],
    toAddress: (publicKey) => p2wpkh(publicKey).address!,
    isAddress: (text) => isBtcMainnetAddress(text) && isPayable(text),
    siteMethods: {},

    async isUsed(address) {
      const { chain_stats, mempool_stats } = await node.getAddress(address);
      return chain_stats.tx_count + mempool_stats.tx_count > 0;
    },
    async fetchBalances(address) {
      const { chain_stats: settled, mempool_stats: moving } = await node.getAddress(address);
      const total = settled.funded_txo_sum - settled.spent_txo_sum + moving.funded_txo_sum - moving.spent_txo_sum;
      return new Map([[coin.id, BigInt(total)]]);
    },
    fetchAssets: async () => [],
    fetchTransactions: (account, page) => readHistory(node, { scope, coin, account }, page),

    fetchSpendable: (order) => fetchSpendable(node, order),
    planPayment: (order) => planPayment(node, order),
    readTransaction: (text, account) => finishPlan(node, account, Transaction.fromPSBT(readBytes(text)), coin),
    async sign(plan, privateKey) {
      const transaction = Transaction.fromPSBT(hexToBytes(plan.unsigned));
      transaction.sign(privateKey);
      transaction.finalize();
      return { id: transaction.id, text: bytesToHex(transaction.extract()), uses: plan.uses };
    },
    async broadcast({ text }) {
      try {
        await node.send(text);
      } catch (error) {
        if (!(error instanceof ServiceError) || error.status !== 400) throw error;
        if (/already (in|known)|already-(in|known)/i.test(`${error.body}`)) return;
        throw new Refusal('invalid', say('refused'));
      }
    },
    async fetchOutcome({ id, uses = [] }) {
      const found = await node.getTransaction(id);
      if (found) return found.status.confirmed ? 'confirmed' : 'pending';
      // The payment is impossible only once another confirmed payment has spent the same coins.
      for (const use of uses) {
        const [txid, vout] = use.split(':') as [string, string];
        const { spent, txid: by, status } = await node.getSpending(txid, Number(vout));
        // The service's servers may not all have the same state.
        if (spent && by === id) return 'pending';
        if (spent && status?.confirmed) return 'expired';
      }
      return 'unknown';
    },
    signText,
  };
  return chain;
}

function isPayable(address: string): boolean {
  try {
    return toScript(address).length > 0;
  } catch {
    return false;
  }
}

const readBytes = (text: string) =>
  /^(?:[0-9a-f]{2})+$/i.test(text) ? hexToBytes(text) : Uint8Array.from(atob(text), (sign) => sign.charCodeAt(0));

export const {
  onKeyringRequest,
  onClientRequest,
  onProtocolRequest,
  onCronjob,
  onAssetsLookup,
  onAssetsConversion,
  onAssetHistoricalPrice,
  onAssetsMarketData,
} = createWalletMoxel(createBitcoin);
