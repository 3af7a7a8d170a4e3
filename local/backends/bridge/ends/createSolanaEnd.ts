/*
 * Builds deposit transactions for Solana and recognises them again by their memo. `deposit`
 * remembers the order under its request id and writes that id into the memo; when the node reports
 * a transaction, the listener looks the memo up and passes the order's data on as a deposit.
 * Orders and payouts are held in memory, and everything that needs the runtime goes through
 * `open`.
 */
import type { BridgeAsset } from '@nembra/bridge-controller';
import { formatChainIdToDec, isSolanaAddress, SolScope, ZERO_ADDRESS } from '@nembra/primitives';
import { type Hex, keccak256, stringToBytes } from 'viem';
import { foreignAssets } from '../../../chain/foreignAssets';
import type { Surroundings } from '../../backend';
import { findIconUrl } from '../../icons';
import type { BridgeEnd, DepositOrder } from '.';

const chainId = formatChainIdToDec(SolScope.Mainnet);
const { sol, solanaDollar } = foreignAssets;

/** The bridge on Solana: deposits are transfers to its account, with a memo that names the quote. */
export function createSolanaEnd(world: Surroundings): BridgeEnd {
  const orders = new Map<Hex, DepositOrder>();
  const settled = new Map<Hex, string>();
  // Does nothing until `followDeposits` replaces it. The listener reads the variable at each call,
  // so the order of loading and following doesn't matter.
  let take: Parameters<BridgeEnd['followDeposits']>[0] = () => undefined;
  let loaded: Promise<Awaited<ReturnType<typeof load>>> | undefined;

  // Loaded on first use: the Solana runtime is slow to load and most runs don't need it.
  const load = async () => {
    const [{ createSolana }, { MEMO_PROGRAM }] = await Promise.all([
      import('../../solana'),
      import('../../solana/SolanaNode'),
    ]);
    const { bank, node } = world.use(createSolana);
    node.listeners.push(({ memo, err, signature: txHash }) => {
      const order = orders.get(memo as Hex);
      // Skips failed transactions and those whose memo names no order from here.
      if (!order || err) return;
      const { requestId, from: depositor, token, amount, bought } = order;
      // The signature alone makes the id, so a transaction counts as one deposit.
      void take({ id: keccak256(stringToBytes(txHash)), requestId, chainId, txHash, depositor, token, amount, bought });
    });
    return { bank, node, MEMO_PROGRAM };
  };
  const open = () => {
    // Keeps the promise, not the result: calls that overlap share one load, and the node gets one
    // listener. A second would report each deposit twice.
    loaded ??= load();
    return loaded;
  };

  return {
    hasChain: (id) => id === chainId,
    swapsByDeposit: true,
    isAddress: isSolanaAddress,
    async listAssets() {
      // The coin goes by the zero address here, which the later checks for `isDollar` rely on.
      const assets = [{ ...sol, address: ZERO_ADDRESS }, { ...solanaDollar }];
      return assets.map(
        (asset): BridgeAsset => ({ ...asset, chainId, iconUrl: findIconUrl(world, asset.assetId) ?? null }),
      );
    },
    async deposit(order) {
      const { bank, MEMO_PROGRAM } = await open();
      const { requestId, from, token, amount, fee, gasFee, bought } = order;
      // Must happen before the transaction is handed out, or its memo would not be recognised.
      orders.set(requestId, order);
      const isDollar = token !== ZERO_ADDRESS;
      const given = { to: bank.address, amount: amount + fee + gasFee, isDollar };
      const memo = { programAddress: MEMO_PROGRAM, data: stringToBytes(requestId) };
      const { getBase64EncodedWireTransaction } = await import('@solana/kit');
      // A plain deposit only moves funds to the bank, so the account's signature is still to come
      // and the bank adds none.
      if (bought === undefined) {
        return { trade: getBase64EncodedWireTransaction(await bank.build(from, [given], [memo])) };
      }
      // A swap pays the other of the two assets back in the same transaction, which is why the
      // bank signs it too.
      const taken = { from: bank.address, to: from, amount: bought, isDollar: !isDollar };
      return { trade: getBase64EncodedWireTransaction(bank.sign(await bank.build(from, [given, taken], [memo]))) };
    },
    followDeposits(listener) {
      take = listener;
    },
    async settle({ id, token, recipient, amount }) {
      const { bank } = await open();
      // A settled id returns its earlier transaction instead of paying again. The id is recorded
      // only after the payment, so calls for one id must not overlap; the transfer book settles
      // one at a time.
      const txHash = settled.get(id) ?? (await bank.pay({ to: recipient, amount, isDollar: token !== ZERO_ADDRESS }));
      settled.set(id, txHash);
      return txHash;
    },
    async readOutcome({ txHash }) {
      const entry = (await open()).node.find(txHash);
      return entry && (entry.err ? 'reverted' : 'success');
    },
  };
}
