import type { Hex } from '@nembra/primitives';
import { decodeEventLog, parseAbi } from 'viem';
import { SimulationTokenStandard } from '../types';
import { projectLogger } from '../utils/log';
import { extractLogs } from './callTrace';
import type { SimulatedLog, SimulationResponse } from './simulateTransactions';

const ABIS = [
  {
    tokenStandard: SimulationTokenStandard.erc20,
    abi: parseAbi(['event Transfer(address indexed from, address indexed to, uint256 value)']),
  },
  {
    tokenStandard: SimulationTokenStandard.erc721,
    abi: parseAbi(['event Transfer(address indexed from, address indexed to, uint256 indexed tokenId)']),
  },
  {
    // The oldest collections, some of them valuable, index nothing.
    tokenStandard: SimulationTokenStandard.erc721,
    abi: parseAbi(['event Transfer(address from, address to, uint256 tokenId)']),
  },
  {
    tokenStandard: SimulationTokenStandard.erc1155,
    abi: parseAbi([
      'event TransferSingle(address indexed operator, address indexed from, address indexed to, uint256 id, uint256 value)',
      'event TransferBatch(address indexed operator, address indexed from, address indexed to, uint256[] ids, uint256[] values)',
      // ERC-6909 has the same balances by id.
      'event Transfer(address caller, address indexed from, address indexed to, uint256 indexed id, uint256 value)',
    ]),
  },
  {
    // Deposits and withdrawals of wrapped coins emit no transfer event.
    tokenStandard: SimulationTokenStandard.erc20,
    abi: parseAbi([
      'event Deposit(address indexed to, uint256 value)',
      'event Withdrawal(address indexed from, uint256 value)',
    ]),
  },
] as const;

/** Addresses are in lower case and amounts are hex strings. */
export type EventArguments = {
  from?: Hex;
  to?: Hex;
  tokenId?: Hex;
  id?: Hex;
  ids?: Hex[];
  value?: Hex;
  values?: Hex[];
};

export type TokenEvent = {
  contractAddress: Hex;
  tokenStandard: SimulationTokenStandard;
  name: string;
  args: EventArguments;
};

/** The token events in the logs of a simulation. */
export function getEvents(response: SimulationResponse): TokenEvent[] {
  const logs = response.transactions.flatMap(({ callTrace }) => extractLogs(callTrace));
  projectLogger('Extracted logs', logs);
  return logs.flatMap((log) => parseLog(log) ?? []);
}

function parseLog({ address, topics, data }: SimulatedLog): TokenEvent | undefined {
  for (const { tokenStandard, abi } of ABIS) {
    try {
      const { eventName, args } = decodeEventLog({ abi, data, topics: topics as [Hex, ...Hex[]] });
      return { contractAddress: address, tokenStandard, name: eventName, args: normalizeEventArguments(args) };
    } catch {
      // The log is not an event of this standard.
    }
  }
  projectLogger('Failed to parse log', { address, topics });
  return undefined;
}

function normalizeEventArguments(args: object): EventArguments {
  return Object.fromEntries(Object.entries(args).map(([name, value]) => [name, normalizeArgument(value)]));
}

function normalizeArgument(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(normalizeArgument);
  return typeof value === 'bigint' ? `0x${value.toString(16)}` : String(value).toLowerCase();
}

/** One entry for each balance that the event changed; a fungible token has no id. */
export function getEventTokenIds({ tokenStandard, name, args }: TokenEvent): (Hex | undefined)[] {
  if (tokenStandard === SimulationTokenStandard.erc721) return [args.tokenId];
  if (tokenStandard === SimulationTokenStandard.erc1155) return name === 'TransferBatch' ? (args.ids ?? []) : [args.id];
  return [undefined];
}
