/*
 * Describes Stellar to the wallet framework as one Chain object, and exports the request handlers
 * that the framework makes from it. Network questions go through a single Horizon client, while
 * planning and the transaction format live in their own modules. The text that signing returns is
 * what broadcast submits, and fetchOutcome later judges that transaction by its id, sequence
 * number and time limit.
 */
import { type Chain, createWalletMoxel, Refusal, type Services, type SignedTransaction } from '@nembra/chain-moxel';
import { wait } from '@nembra/controller-host';
import { isStellarAddress, toStellarAddress, XlmAccountType } from '@nembra/primitives';
import { ed25519 } from '@noble/curves/ed25519';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';
import { coin, readTokenId, scope, toAsset, toTokenId } from './assets';
import { changeTrust } from './changeTrust';
import { createHorizon } from './horizon';
import { checkCanReceive, fetchSpendable, LIFE_SECONDS, planPayment } from './planPayment';
import { readHistory } from './readHistory';
import { readPlan } from './readPlan';
import { say } from './texts';
import { readSource, readUse, renewTransaction, signTransaction } from './transactions';

/** Result codes of the network. */
const TOO_LATE = -3;
/**
 * The code does not tell whether the number was too low or too high, so broadcast asks isAhead.
 */
const USED_NUMBER = -5;

/**
 * The longest delay between the service's servers. A user who is told too early that a payment failed would pay
 * twice.
 */
const LAG_MS = 8_000;

function createStellar({ nodeUrl }: Services): Chain {
  const horizon = createHorizon(nodeUrl);
  /** Whether the network still waits for an earlier payment of the account, with a lower number. */
  const isAhead = async ({ text, uses = [] }: SignedTransaction) => {
    // The ledger comes first because findAccount needs its base reserve.
    const account = await horizon.findAccount(readSource(text), await horizon.fetchLedger());
    // The network takes only the number right after the account's own. At sequence 10, a
    // transaction with 11 is next in line, while 12 still waits for another one.
    return account !== undefined && uses.some((use) => readUse(use) > account.sequence + 1n);
  };
  return {
    scope,
    name: 'Stellar',
    coin,
    keepsEmpty: true,
    accountType: XlmAccountType.Account,
    curve: 'ed25519',
    // The group index takes the account place, and all parts are hardened: index 0 gives
    // m/44'/148'/0'.
    getPath: (groupIndex) => ['m', "44'", "148'", `${groupIndex}'`],
    toAddress: toStellarAddress,
    isAddress: isStellarAddress,
    // Addresses that start with M carry a customer number inside them, so they get an explanation
    // of their own.
    explainAddress: (text) => (/^M[A-Z2-7]{68}$/.test(text) ? say('numberedAddress') : undefined),
    // There are no methods for sites yet.
    siteMethods: {},
    clientMethods: { changeTrustOpt: (params, core) => changeTrust(horizon, params, core) },

    isUsed: async (address) => (await horizon.findAccount(address, await horizon.fetchLedger())) !== undefined,
    async fetchBalances(address) {
      const account = await horizon.findAccount(address, await horizon.fetchLedger());
      const lines = account?.lines.map((line) => [toTokenId(line), line.balance] as const) ?? [];
      // An account that is not open yet still gets an entry for the coin, with zero.
      return new Map([[coin.id, account?.coins ?? 0n], ...lines]);
    },
    // One id that is not an asset of this network rejects the whole call.
    fetchAssets: async (ids) => ids.map((id) => toAsset(readTokenId(id))),
    fetchTransactions: (account, page) => readHistory(horizon, account, page),

    async checkRecipient({ account, asset, to }) {
      if (to === account.address) throw new Refusal('invalid-address', say('toYourself'));
      const token = readTokenId(asset.id);
      // Whether coins can arrive depends on the amount, which is not known here; planPayment
      // checks it.
      if (!token) return;
      const ledger = await horizon.fetchLedger();
      // The smallest possible amount shows whether the recipient has an authorized trustline with
      // any room. planPayment repeats the check with the real amount.
      checkCanReceive({ asset, to, amount: 1n, token, ledger, recipient: await horizon.findAccount(to, ledger) });
    },
    fetchSpendable: (order) => fetchSpendable(horizon, order),
    planPayment: (order) => planPayment(horizon, order),
    readTransaction: async (text, account) => readPlan(text, account),
    async renew(plan) {
      const validUntil = (await horizon.fetchLedger()).closedAt + LIFE_SECONDS;
      return { ...plan, unsigned: renewTransaction(plan.unsigned, validUntil) };
    },
    sign: async ({ unsigned }, privateKey) => signTransaction(unsigned, privateKey),
    async broadcast(signed) {
      const taking = await horizon.submit(signed.text);
      if (taking === 'taken') return;
      // The network accepts an account's payments one by one.
      if (taking === 'later' || (taking.code === USED_NUMBER && (await isAhead(signed)))) {
        // A plain Error, because the transaction may still be accepted. The Refusal below is for a
        // definite no.
        throw new Error('The network takes it in a moment');
      }
      const reason = taking.code === TOO_LATE ? 'expired' : taking.code === USED_NUMBER ? 'busy' : 'refused';
      throw new Refusal('invalid', say(reason));
    },
    async fetchOutcome({ id, text, uses = [], validUntil = Infinity }) {
      // The account is read after the ledger: if its sequence number has advanced, the transaction can be found as
      // well.
      const ledger = await horizon.fetchLedger();
      const account = await horizon.findAccount(readSource(text), ledger);
      // A number at or below the account's sequence is used up, by this transaction or by another
      // one, so the network cannot accept it any more. If the account is not found, only the time
      // limit can end the wait.
      const isPassedOver = uses.some((use) => account !== undefined && readUse(use) <= account.sequence);
      const isOver = isPassedOver || ledger.closedAt > validUntil;
      let isDone = await horizon.findOutcome(id);
      // Not finding the transaction proves little while servers lag, so it is looked up again
      // before it is given up.
      if (isDone === undefined && isOver) {
        await wait(LAG_MS);
        isDone = await horizon.findOutcome(id);
      }
      // False means that a ledger contains the transaction but it failed. It must stay apart from
      // undefined, which means that it was not found.
      if (isDone !== undefined) return isDone ? 'confirmed' : 'failed';
      return isOver ? 'expired' : 'unknown';
    },
    signText: (text, privateKey) => bytesToHex(ed25519.sign(utf8ToBytes(text), privateKey)),
  };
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
} = createWalletMoxel(createStellar);
