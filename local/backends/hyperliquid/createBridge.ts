import { isSameAddress } from '@nembra/primitives';
import { encodeFunctionData, erc20Abi, type Hex, parseEther, parseEventLogs } from 'viem';
import { perpsBridges } from '../../chain/perpsBridges';
import type { Surroundings } from '../backend';
import type { Exchange } from './Exchange';

/** Smaller deposits are lost, as on the real exchange. */
const LEAST_DEPOSIT = 5_000_000n;

/** The exchange's bridge: credits deposits to the sender's account, and pays withdrawals out on the chain. */
export function createBridge(world: Surroundings, exchange: Exchange) {
  const { chainId, address, token } = perpsBridges[exchange.network];
  const waiting: (() => void)[] = [];
  let turn: Promise<unknown> = Promise.resolve();

  /** In the scenario "held", deposits and withdrawals are delayed until it ends. */
  const deliver = (task: () => void) => {
    waiting.push(task);
    release();
  };
  const release = () => {
    if (world.scenarioOf('hyperliquid') !== 'held') for (const task of waiting.splice(0)) task();
  };

  world.followBlocks(({ chainId: minedOn, receipts }) => {
    if (minedOn !== chainId) return;
    for (const { logs } of receipts) {
      const fromToken = logs.filter((log) => isSameAddress(log.address, token.address));
      for (const { args } of parseEventLogs({ abi: erc20Abi, eventName: 'Transfer', logs: fromToken })) {
        const isDeposit = isSameAddress(args.to, address) && BigInt(args.from) !== 0n;
        if (isDeposit && args.value >= LEAST_DEPOSIT) deliver(() => exchange.credit(args.from, args.value));
      }
    }
  });

  const pay = async ({ to, amount }: { to: Hex; amount: bigint }) => {
    const chain = world.chain(chainId);
    // Credits without a deposit have no dollars on the chain, so mint them first.
    await chain.mint({ token: token.address, to: address, amount });
    await chain.setBalance({ address, value: parseEther('1') });
    await chain.impersonateAccount({ address });
    const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [to, amount] });
    await chain.sendTransaction({ account: address, to: token.address, data });
  };

  return {
    release,
    withdraw: (payment: { to: Hex; amount: bigint }) =>
      deliver(() => {
        turn = turn.then(() => pay(payment)).catch(console.error);
      }),
    /** Resolves when all withdrawals are paid out. */
    settled: () => turn,
  };
}
