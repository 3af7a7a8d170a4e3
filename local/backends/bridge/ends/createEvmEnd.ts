/*
 * Connects the bridge contract of EVM chains to the transfer book. `deposit` prepares the call
 * that an account signs, `followDeposits` reads the resulting events from new blocks, and `settle`
 * sends the payout from the carrier's account. The id made in `readDeposits` ties these together,
 * as the contract takes it back when the deposit is settled.
 */
import { resemblesAddress, ZERO_ADDRESS } from '@nembra/primitives';
import { type Address, encodeFunctionData, type Hex, parseEventLogs, type TransactionReceipt, toHex } from 'viem';
import { encodeAbiParameters, keccak256 } from 'viem/utils';
import { accountOf } from '../../../chain/keys';
import { mainNetworks } from '../../../chain/networks';
import { swapContracts } from '../../../chain/swapPlaces';
import type { Surroundings } from '../../backend';
import { createFeeDesk } from '../../vigilo/FeeDesk';
import { bridgeAbi } from '../abis';
import { approve } from '../approve';
import { feeCollector } from '../feeCollector';
import { readReceipt } from '../readReceipt';
import type { BridgeEnd, Deposit } from '.';
import { listEvmAssets } from './listEvmAssets';

/**
 * The gas limit of a deposit, which the quote desk also uses to price the gas.
 */
export const DEPOSIT_GAS = 250_000;
/**
 * Names the account that is passed to each deposit call and that sends the settlements.
 */
const CARRIER = 'bridge carrier';

/** The bridge on EVM chains, where it has contracts. */
export function createEvmEnd(world: Surroundings): BridgeEnd {
  const fees = world.use(createFeeDesk);
  const contract = { address: swapContracts.bridge, abi: bridgeAbi } as const;
  return {
    hasChain: (chainId) => mainNetworks.some((network) => network.chainId === chainId),
    isAddress: resemblesAddress,
    listAssets: (chainId) => listEvmAssets(world, chainId),

    // `bought` plays no part here: swaps within an EVM chain go through the exchanges.
    async deposit({ requestId, chainId, amount, fee, gasFee, carriage, ...order }) {
      const [from, token] = [order.from as Address, order.token as Address];
      // The allowance has to cover the cuts as well as the amount. The carriage stays out of it,
      // as it is paid in the chain's coin: a token deposit sends just the carriage as its value, a
      // coin deposit adds the total.
      const total = amount + fee + gasFee;
      const cuts = [
        { to: feeCollector, amount: fee },
        { to: fees.collector, amount: gasFee },
      ];
      const args = [requestId, token, amount, cuts, carriage, accountOf(CARRIER).address] as const;
      return {
        approval: await approve(world, { chainId, from, token, spender: contract.address, amount: total }),
        trade: {
          chainId,
          from,
          to: contract.address,
          value: toHex(carriage + (token === ZERO_ADDRESS ? total : 0n)),
          data: encodeFunctionData({ ...contract, functionName: 'deposit', args }),
          gasLimit: DEPOSIT_GAS,
        },
      };
    },

    followDeposits(take) {
      world.followBlocks(async ({ chainId, receipts }) => {
        // Hands deposits over one at a time, in the order of their receipts.
        for (const deposit of receipts.flatMap((receipt) => readDeposits(chainId, receipt))) await take(deposit);
      });
    },

    // The chain's coin travels as the value of the call; for a token the value is zero and the
    // arguments name the amount.
    settle({ id, chainId, amount, ...payment }) {
      const [token, recipient] = [payment.token as Address, payment.recipient as Address];
      return world.sendAs(CARRIER, {
        chainId,
        to: contract.address,
        value: token === ZERO_ADDRESS ? amount : 0n,
        data: encodeFunctionData({ ...contract, functionName: 'settle', args: [id, token, recipient, amount] }),
      });
    },

    readOutcome: async ({ chainId, txHash }) => (await readReceipt(world, { chainId, txHash: txHash as Hex }))?.status,
  };
}

/**
 * Other contracts can emit an event of the same form, so only logs of the bridge count; its
 * address must be in lower case for the comparison. The index is taken after that filter: two
 * deposits in one transaction get 0 and 1, and so different ids. Nothing in the hash depends on
 * this process, so the id is the same after a restart.
 */
function readDeposits(chainId: number, { logs, transactionHash: txHash }: TransactionReceipt): Deposit[] {
  return parseEventLogs({ abi: bridgeAbi, eventName: 'Deposited', logs })
    .filter(({ address }) => address.toLowerCase() === swapContracts.bridge)
    .map(({ args: { quote: requestId, ...deposited } }, index) => {
      const place = [{ type: 'uint256' }, { type: 'bytes32' }, { type: 'uint256' }] as const;
      const id = keccak256(encodeAbiParameters(place, [BigInt(chainId), txHash, BigInt(index)]));
      return { id, requestId, chainId, txHash, ...deposited };
    });
}
