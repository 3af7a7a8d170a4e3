/*
 * Describes Tron to the shared wallet code and exports the handlers which that code builds from
 * the description. createTron makes one node client and one token source, and the methods share
 * both. A payment's unsigned text comes from planPayment, can be given a fresh block by renew, and
 * is signed by sign; broadcast sends the signed text, and fetchOutcome later looks up its id.
 * Refusal marks what is turned down for good, a plain Error what may work later.
 */
import { type Chain, createWalletMoxel, Refusal, type Services } from '@nembra/chain-moxel';
import { type CaipAssetType, isTronAddress, TrxAccountType } from '@nembra/primitives';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';
import { addressOfKey } from './addresses';
import { createNode, type Node } from './node';
import { fetchSpendable, findOpen, planPayment } from './planPayment';
import { readHistory } from './readHistory';
import { readTransaction } from './readTransaction';
import { createSiteMethods, hashMessage } from './siteMethods';
import { createStakingMethods, sumReady } from './staking';
import { say } from './texts';
import { coin, createTokens, isResource, resourceIds, scope, toTokenAddress, toTokenId } from './tokens';
import { getId, isPermission, renewTransaction, signHash, signTransaction } from './transactions';
import { waitForReceipt } from './waitForReceipt';

/** Temporary errors: the node or another one may accept the transaction later. */
const PASSING_REFUSALS = ['SERVER_BUSY', 'NO_CONNECTION', 'NOT_ENOUGH_EFFECTIVE_CONNECTION', 'BLOCK_UNSOLIDIFIED'];

/** The longest delay between a service's nodes. */
const LAG_MS = 15_000;

/**
 * Waits until an approval is confirmed: it is valid from the next block on, and the trade that needs it follows at
 * once.
 */
async function waitForPermission(node: Node, text: string): Promise<void> {
  // Other transactions return at once, so only an approval holds up broadcast until its receipt is
  // there.
  if (isPermission(text)) await waitForReceipt(node, getId(text));
}

function createTron({ nodeUrl }: Services): Chain {
  const node = createNode(nodeUrl);
  const tokens = createTokens(node);
  return {
    scope,
    name: 'Tron',
    coin,
    isPassing: isResource,
    feeMargin: 1_000_000n,
    accountType: TrxAccountType.Eoa,
    curve: 'secp256k1',
    // Only the last step varies: index 3 gives m/44'/195'/0'/0/3. Changing a fixed step would
    // derive other keys, and so other addresses, from the same seed.
    getPath: (groupIndex) => ['m', "44'", "195'", "0'", '0', `${groupIndex}`],
    toAddress: addressOfKey,
    isAddress: isTronAddress,
    clientMethods: createStakingMethods(node),
    siteMethods: createSiteMethods((text, { account }) =>
      readTransaction({ node, tokens }, { text, account, isFromSite: true }),
    ),

    async isUsed(address) {
      if ((await node.fetchAccount(address)).isOpen) return true;
      // Token contracts keep their own balances, so an address can have received tokens without
      // ever having been opened. One transfer is enough to prove use.
      return (await tokens.listTransfers(address, 'limit=1')).length > 0;
    },
    async fetchBalances(address, known = []) {
      const [account, resources] = await Promise.all([node.fetchAccount(address), node.fetchResources(address)]);
      const { coins, isOpen, staked, unstaking, allowance } = account;
      const balances = new Map<CaipAssetType, bigint | undefined>([[coin.id, coins]]);
      // The node's list serves only open accounts. For others the token source is asked, with the
      // tokens that the caller already knows.
      const held = await (isOpen ? node.fetchTokens(address) : tokens.fetchBalances(address, known));
      await tokens.meet(address, held.keys());
      for (const [token, amount] of held) if (amount !== 0n) balances.set(toTokenId(token), amount);
      // An address that is not open has neither resources nor stakes, so the result ends with the
      // coin and any tokens.
      if (!isOpen) return balances;
      balances.set(resourceIds.energy, resources.energy);
      balances.set(resourceIds.maxEnergy, resources.totals.energy!);
      balances.set(resourceIds.bandwidth, resources.bandwidth + resources.freeBandwidth);
      balances.set(resourceIds.maxBandwidth, resources.totals.bandwidth!);
      balances.set(resourceIds.stakedForEnergy, staked.energy);
      balances.set(resourceIds.stakedForBandwidth, staked.bandwidth);
      // Zeros are included: after a claim, the wallet would otherwise go on showing what was claimed.
      const ready = unstaking.length > 0 ? sumReady(unstaking, (await node.fetchBlock()).timestamp) : 0n;
      balances.set(resourceIds.readyForWithdrawal, ready);
      // Starting at minus `ready` leaves what is still locked: with 100 and 50 being unstaked and
      // the 100 ready, -100 + 100 + 50 gives 50.
      balances.set(
        resourceIds.inLockPeriod,
        unstaking.reduce((sum, { amount }) => sum + amount, -ready),
      );
      // Only votes earn rewards, and only stakes have votes.
      const mayHaveRewards = staked.energy + staked.bandwidth + BigInt(unstaking.length) + allowance > 0n;
      // The sum above mixes amounts with a count, which is enough because only its being above
      // zero matters. At zero, the request to the node is saved.
      balances.set(resourceIds.rewards, mayHaveRewards ? await node.fetchRewards(address) : 0n);
      return balances;
    },
    fetchAssets: (ids) => tokens.find(ids),
    fetchTransactions: (account, page) => readHistory({ node, tokens }, account, page),

    async checkRecipient({ account, asset, to }) {
      if (to === account.address) throw new Refusal('invalid-address', say('toYourself'));
      // Tokens sent to their own contract are usually stuck there.
      if (to === toTokenAddress(asset.id)) throw new Refusal('invalid-address', say('toToken'));
    },
    fetchSpendable: async (order) => {
      // Energy, bandwidth and the staking figures are listed like assets but cannot be sent, so
      // nothing of them is spendable.
      if (isResource(order.asset.id)) return 0n;
      return fetchSpendable(node, order, await findOpen(node, order.asset, order.pending));
    },
    // Takes pending payments into account through the same findOpen call as fetchSpendable, so
    // both work from the same basis.
    planPayment: async (order) => planPayment(node, order, await findOpen(node, order.asset, order.pending)),
    readTransaction: (text, account) => readTransaction({ node, tokens }, { text, account }),
    async renew(plan) {
      // A plan that already has an expiry is left as it is; only one without gets a new block.
      if (plan.validUntil !== undefined) return plan;
      // A Tron transaction refers to a recent block, and the signature covers that reference, so
      // this has to happen before signing.
      return { ...plan, unsigned: renewTransaction(plan.unsigned, await node.fetchBlock()) };
    },
    sign: async ({ unsigned }, privateKey) => signTransaction(unsigned, privateKey),
    async broadcast({ text }) {
      const { code } = await node.broadcast(text);
      if (!code) return waitForPermission(node, text);
      // The node already has this very transaction, so sending it again counts as success.
      if (code === 'DUP_TRANSACTION_ERROR') return;
      // A plain Error rather than a Refusal, since the same signed text may still be accepted.
      if (PASSING_REFUSALS.includes(code)) throw new Error(`The node did not take the transaction: ${code}`);
      throw new Refusal('invalid', say(code === 'TRANSACTION_EXPIRATION_ERROR' ? 'expired' : 'refused'));
    },
    async fetchOutcome({ id, validUntil = 0 }) {
      // The block is read first, so that the receipt of a transaction in the last possible block is found.
      const { timestamp } = await node.fetchBlock();
      const receipt = await node.fetchReceipt(id);
      if (receipt) return receipt.hasFailed ? 'failed' : 'confirmed';
      // The node that looked for the receipt may be behind the one that gave the block. With
      // validUntil at 1,000,000, a missing receipt means `expired` only once the block's time is
      // above 1,015,000; until then the outcome stays open.
      return timestamp > validUntil + LAG_MS ? 'expired' : 'unknown';
    },
    signText: (text, privateKey) => `0x${bytesToHex(signHash(hashMessage(utf8ToBytes(text)), privateKey))}`,
  };
}

/**
 * createTron is handed over uncalled, because the shared code supplies the services, and with them
 * the node's URL.
 */
export const {
  onKeyringRequest,
  onClientRequest,
  onProtocolRequest,
  onCronjob,
  onAssetsLookup,
  onAssetsConversion,
  onAssetHistoricalPrice,
  onAssetsMarketData,
} = createWalletMoxel(createTron);
