import type { StatusResponse } from '@nembra/bridge-controller';
import { ZERO_ADDRESS } from '@nembra/primitives';
import {
  type Address,
  encodeAbiParameters,
  encodeFunctionData,
  type Hex,
  keccak256,
  parseEventLogs,
  type TransactionReceipt,
} from 'viem';
import { swapContracts } from '../../chain/swapPlaces';
import type { Surroundings } from '../backend';
import { bridgeAbi } from './abis';
import { createQuoteDesk, type Issued } from './createQuoteDesk';

type Transfer = {
  /** The same for one deposit in every world, so that the chains can tell whether it was settled. */
  id: Hex;
  chainId: number;
  txHash: Hex;
  depositor: Address;
  token: Address;
  amount: bigint;
  /** Nothing where the deposit does not fit the quote that it names. */
  issued?: Issued;
  settled?: Settled;
  hasFailed?: boolean;
};
type Settled = { chainId: number; txHash: Hex; amount: bigint; isRefund: boolean };

/** Follows what was deposited on any chain, and pays each deposit out once it has been mined. */
export function createTransferBook(world: Surroundings) {
  const desk = world.use(createQuoteDesk);
  const transfers = new Map<Hex, Transfer>();

  const settle = async (transfer: Transfer, { isRefund }: { isRefund: boolean }) => {
    const { id, issued, depositor } = transfer;
    const { chainId, token, recipient, amount } =
      issued && !isRefund
        ? {
            chainId: issued.ask.destChainId,
            token: issued.ask.destAsset.address as Address,
            recipient: issued.ask.destWalletAddress as Address,
            amount: issued.bought,
          }
        : { ...transfer, recipient: depositor };
    const contract = { address: swapContracts.bridge, abi: bridgeAbi } as const;
    // The chain remembers it also after this book was written anew.
    if (await world.chain(chainId).readContract({ ...contract, functionName: 'isSettled', args: [id] })) return;
    const txHash = await world.sendAs('bridge carrier', {
      chainId,
      to: swapContracts.bridge,
      value: token === ZERO_ADDRESS ? amount : 0n,
      data: encodeFunctionData({ ...contract, functionName: 'settle', args: [id, token, recipient, amount] }),
    });
    transfer.settled = { chainId, txHash, amount, isRefund };
  };

  const advance = async (transfer: Transfer) => {
    if (transfer.settled || transfer.hasFailed) return;
    const scenario = world.scenarioOf('bridge');
    if (scenario === 'held') return;
    if (scenario === 'failed') transfer.hasFailed = true;
    else await settle(transfer, { isRefund: !transfer.issued || scenario === 'refunded' });
  };

  /** One after another, or a deposit would be settled twice. */
  let turn: Promise<unknown> = Promise.resolve();
  const advanceAll = () => {
    const done = turn.then(async () => {
      for (const transfer of transfers.values()) await advance(transfer);
    });
    turn = done.catch(() => {});
    return done;
  };

  const note = (chainId: number, { logs, transactionHash: txHash }: TransactionReceipt) => {
    const deposits = parseEventLogs({ abi: bridgeAbi, eventName: 'Deposited', logs }).filter(
      ({ address }) => address.toLowerCase() === swapContracts.bridge,
    );
    for (const [index, { args }] of deposits.entries()) {
      const { quote, depositor, token, amount } = args;
      const id = keccak256(
        encodeAbiParameters(
          [{ type: 'uint256' }, { type: 'bytes32' }, { type: 'uint256' }],
          [BigInt(chainId), txHash, BigInt(index)],
        ),
      );
      const issued = desk.find(quote);
      const isQuoted =
        issued?.ask.srcChainId === chainId &&
        issued.ask.srcAsset.address.toLowerCase() === token.toLowerCase() &&
        issued.amount === amount;
      transfers.set(id, { id, chainId, txHash, depositor, token, amount, issued: isQuoted ? issued : undefined });
    }
    return deposits.length > 0;
  };

  world.followBlocks(({ chainId, receipts }) => {
    if (receipts.map((receipt) => note(chainId, receipt)).some(Boolean)) return advanceAll();
  });

  return {
    /** Whatever is due and not held back. */
    advanceAll,

    /** How far a transaction has come with what it deposited, as the chains tell it. */
    async describe({ chainId, txHash }: { chainId: number; txHash: Hex }): Promise<StatusResponse> {
      await advanceAll();
      const srcChain = { chainId, txHash };
      const receipt = await readReceipt(world, srcChain);
      if (receipt?.status === 'reverted') return { status: 'FAILED', srcChain };
      const transfer = [...transfers.values()].find((one) => one.chainId === chainId && one.txHash === txHash);
      if (!transfer) return { status: 'PENDING', srcChain };
      const { settled, hasFailed, issued } = transfer;
      const destChainId = issued?.ask.destChainId ?? chainId;
      if (hasFailed) return { status: 'FAILED', srcChain, destChain: { chainId: destChainId } };
      const isMined = settled && (await readReceipt(world, settled))?.status === 'success';
      if (!isMined) return { status: 'PENDING', srcChain, destChain: { chainId: destChainId } };
      const paid = { txHash: settled.txHash, amount: String(settled.amount) };
      return settled.isRefund
        ? { status: 'FAILED', srcChain, destChain: { chainId: destChainId }, refund: { chainId, ...paid } }
        : { status: 'COMPLETE', srcChain, destChain: { chainId: destChainId, ...paid } };
    },
  };
}

/** Nothing while it is not mined. */
export function readReceipt(world: Surroundings, { chainId, txHash }: { chainId: number; txHash: Hex }) {
  return world
    .chain(chainId)
    .getTransactionReceipt({ hash: txHash })
    .catch(() => undefined);
}
