/*
 * Keeps the chain in line with the venue: it reports the winners of resolved markets, puts wallet
 * code in place and switches the beacon of the deposit wallet factory. Two listeners run from
 * creation on, one for new blocks and one for resolved markets, and the returned methods act on
 * request. Reports run in the background and share a set of pending promises, which callers can
 * wait for.
 */
import { type Address, encodeFunctionData, type Hex, isAddressEqual, parseEventLogs } from 'viem';
import { readContract } from '../../chain/contracts';
import { POLYGON, POLYMARKET_KEEPER, polymarketContracts } from '../../chain/polymarketContracts';
import type { Surroundings } from '../backend';
import { depositWalletFactoryAbi, outcomeTokensAbi, safeFactoryAbi } from './abis';
import type { Venue } from './Venue';

const { depositWalletBeacon, depositWalletFactory, outcomeTokens, safeFactory } = polymarketContracts;
const NOBODY = '0x0000000000000000000000000000000000000000';

/** The venue's chain transactions, except for settling orders. */
export function createChainDesk(world: Surroundings, venue: Venue) {
  const chain = () => world.chain(POLYGON);
  // Waits for the receipt, because a reverted transaction still gets a hash and is only told apart
  // by its status. The error names the function by its selector, the first 10 characters of the
  // data.
  const send = async (to: Address, data: Hex) => {
    const hash = await world.sendAs(POLYMARKET_KEEPER, { chainId: POLYGON, to, data });
    const { status } = await chain().waitForTransactionReceipt({ hash });
    if (status !== 'success') throw new Error(`${data.slice(0, 10)} to ${to} was undone`);
  };

  // Writes the code straight to the address, without a deployment, so no constructor runs.
  const placeSafe = async (address: Address) => {
    const { deployedBytecode } = await readContract('polymarket/Safe');
    await chain().setCode({ address, bytecode: deployedBytecode });
  };
  world.followBlocks(async ({ chainId, receipts }) => {
    if (chainId !== POLYGON) return;
    const logs = receipts.flatMap((receipt) => receipt.logs);
    for (const { address, args } of parseEventLogs({ abi: safeFactoryAbi, eventName: 'ProxyCreation', logs })) {
      // Logs are decoded by event, whoever emitted them, so other contracts' events of the same
      // shape are dropped here.
      if (isAddressEqual(address, safeFactory)) await placeSafe(args.proxy);
    }
  });

  // A chain that was never started has no shares to pay out.
  const reports = new Set<Promise<void>>();
  // Read at the moment a market resolves, so a condition id has to be added before that.
  const withheld = new Set<string>();
  venue.onResolve(({ conditionId, winner }) => {
    if (!world.hasChainStarted(POLYGON) || withheld.has(conditionId)) return;
    // One payout per outcome, in the order of the token ids: the winner's shares get everything.
    const payouts = winner === 0 ? [1n, 0n] : [0n, 1n];
    const args = [conditionId, payouts] as const;
    const report = send(
      outcomeTokens,
      encodeFunctionData({ abi: outcomeTokensAbi, functionName: 'reportPayouts', args }),
    ).catch(console.error);
    // Errors are already logged and swallowed, so waiting for the set never rejects. Each report
    // removes itself when it is done.
    reports.add(report);
    report.finally(() => reports.delete(report));
  });

  return {
    /** Resolves when all resolved markets can be redeemed on the chain. */
    settleReports: async () => void (await Promise.all(reports)),

    /** Never reports this market's outcome to the chain. */
    withholdReport: (conditionId: string) => void withheld.add(conditionId),

    /** Creates a trading wallet for the owner and returns its address. */
    async adopt(owner: Address): Promise<Address> {
      await send(safeFactory, encodeFunctionData({ abi: safeFactoryAbi, functionName: 'adopt', args: [owner] }));
      const onFactory = { address: safeFactory, abi: safeFactoryAbi } as const;
      const safe = await chain().readContract({ ...onFactory, functionName: 'computeProxyAddress', args: [owner] });
      await placeSafe(safe);
      return safe;
    },

    useBeacon: (isUsed: boolean) => {
      // The zero address stands for having no beacon.
      const args = [isUsed ? depositWalletBeacon : NOBODY] as const;
      return send(
        depositWalletFactory,
        encodeFunctionData({ abi: depositWalletFactoryAbi, functionName: 'useBeacon', args }),
      );
    },
  };
}
