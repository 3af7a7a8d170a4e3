/*
 * Matches each deposit with its quote, then pays it out on the destination chain or back to the
 * depositor. The ends report deposits to `take`, which stores them and starts a round of
 * `advanceAll`; `describe` starts one too, before it reads the state. All rounds queue up on
 * `turn`, so that no two of them work on the same transfer at once.
 */
import type { StatusResponse } from '@nembra/bridge-controller';
import type { Hex } from 'viem';
import type { Surroundings } from '../backend';
import { createQuoteDesk, type Issued } from './createQuoteDesk';
import { type Deposit, findEnd, listEnds } from './ends';

type Transfer = Deposit & {
  /** Undefined when the deposit doesn't match the quote that it names. */
  issued?: Issued;
  /**
   * For a swap within the chain this is the deposit's own transaction, set from the start.
   */
  settled?: { chainId: number; txHash: string; amount: bigint; isRefund: boolean };
  hasFailed?: boolean;
};

/** Follows deposits on all chains, and pays each out once it is mined. */
export function createTransferBook(world: Surroundings) {
  const desk = world.use(createQuoteDesk);
  const transfers = new Map<Hex, Transfer>();
  let turn: Promise<unknown> = Promise.resolve();

  const advance = async (transfer: Transfer) => {
    const { id, issued, chainId, token, depositor, amount, settled, hasFailed } = transfer;
    const scenario = world.scenarioOf('bridge');
    // Settled and failed are final. A held transfer stays due and is tried again in the next
    // round.
    if (settled || hasFailed || scenario === 'held') return;
    if (scenario === 'failed') {
      transfer.hasFailed = true;
      return;
    }
    // A deposit without a matching quote goes back on its own chain, without the fees that were
    // charged on top.
    const isRefund = !issued || scenario === 'refunded';
    const payment = isRefund
      ? { chainId, token, recipient: depositor, amount }
      : {
          chainId: issued.ask.destChainId,
          token: issued.ask.destAsset.address,
          recipient: issued.ask.destWalletAddress,
          amount: issued.bought,
        };
    const txHash = await findEnd(world, payment.chainId)!.settle({ id, ...payment });
    transfer.settled = { chainId: payment.chainId, txHash, amount: payment.amount, isRefund };
  };

  /** Settles all due deposits one after another: in parallel, a deposit could be paid out twice. */
  const advanceAll = (): Promise<void> => {
    const done = turn.then(async () => {
      for (const transfer of transfers.values()) await advance(transfer);
    });
    // The queue swallows a failure so that later rounds still run, while the caller of this round
    // sees it through `done`. An unsettled transfer stays due.
    turn = done.catch(() => {});
    return done;
  };

  const take = (deposit: Deposit): Promise<void> => {
    const { id, requestId, chainId, txHash, token, amount, bought } = deposit;
    const issued = desk.find(requestId);
    // The quote's `amount` excludes the fees, as does the deposit's.
    const isQuoted =
      issued?.ask.srcChainId === chainId &&
      issued.ask.srcAsset.address.toLowerCase() === token.toLowerCase() &&
      issued.amount === amount;
    const settled = bought === undefined ? undefined : { chainId, txHash, amount: bought, isRefund: false };
    // Ends can report a deposit again, and the first record with its progress must stay, or it
    // would be due once more.
    if (!transfers.has(id)) transfers.set(id, { ...deposit, issued: isQuoted ? issued : undefined, settled });
    return advanceAll();
  };
  for (const end of listEnds(world)) end.followDeposits(take);

  return {
    advanceAll,

    /** The transfer status of a source transaction, read from the chains. */
    async describe(srcChain: { chainId: number; txHash: string }): Promise<StatusResponse> {
      await advanceAll();
      const { chainId, txHash } = srcChain;
      if ((await findEnd(world, chainId)?.readOutcome(srcChain)) === 'reverted') return { status: 'FAILED', srcChain };
      const transfer = [...transfers.values()].find((one) => one.chainId === chainId && one.txHash === txHash);
      if (!transfer) return { status: 'PENDING', srcChain };
      const { settled, hasFailed, issued } = transfer;
      const destChain = { chainId: issued?.ask.destChainId ?? chainId };
      if (hasFailed) return { status: 'FAILED', srcChain, destChain };
      // A payout that is sent but not mined still counts as pending.
      if (!settled || (await findEnd(world, settled.chainId)?.readOutcome(settled)) !== 'success') {
        return { status: 'PENDING', srcChain, destChain };
      }
      const payment = { chainId: settled.chainId, txHash: settled.txHash, amount: String(settled.amount) };
      return settled.isRefund
        ? { status: 'FAILED', srcChain, destChain, refund: payment }
        : { status: 'COMPLETE', srcChain, destChain: payment };
    },
  };
}
