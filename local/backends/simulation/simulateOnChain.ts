import type {
  CallTrace,
  SimulatedLog,
  SimulatedTransaction,
  SimulationRequest,
  SimulationResponse,
  SimulationResult,
} from '@nembra/transaction-controller';
import { rpc } from '../../chain/rpc';

export type Request = Omit<SimulationRequest, 'getSimulationConfig'>;
type Overrides = NonNullable<Request['overrides']>;

export async function simulateOnChain(chainUrl: string, request: Request): Promise<SimulationResponse> {
  const { transactions, blockOverrides, withCallTrace } = request;
  const stateOverrides = withDelegations(request);
  const [transaction] = transactions;
  if (withCallTrace && transaction && transactions.length === 1) {
    const options = { tracer: 'callTracer', tracerConfig: { withLog: true }, stateOverrides, blockOverrides };
    const trace = await rpc(chainUrl, 'debug_traceCall', [toCall(transaction), 'latest', options]);
    return { transactions: [toTracedResult(trace as NodeTrace)] };
  }
  const block = { calls: transactions.map(toCall), stateOverrides, blockOverrides };
  const blocks = await rpc(chainUrl, 'eth_simulateV1', [
    { blockStateCalls: [block], traceTransfers: withCallTrace },
    'latest',
  ]);
  const [{ calls }] = blocks as [{ calls: NodeCallResult[] }];
  return {
    transactions: calls.map((call) => ({ ...toResult(call), ...(withCallTrace && { callTrace: toFlatTrace(call) }) })),
  };
}

/** Collects the logs of a call and its inner calls. */
export function collectLogs(trace: CallTrace | undefined): SimulatedLog[] {
  return [...(trace?.logs ?? []), ...(trace?.calls ?? []).flatMap(collectLogs)];
}

/** Overrides the code of accounts that the transaction upgrades: they have their new code when it runs. */
function withDelegations({ transactions, overrides }: Request): Overrides {
  const all: Overrides = { ...overrides };
  for (const { address, from } of transactions.flatMap(({ authorizationList = [] }) => authorizationList)) {
    all[from] = { ...all[from], code: `0xef0100${address.slice(2)}` };
  }
  return all;
}

// Leave the gas fee out: it would distort the balance changes of the transaction itself.
const toCall = ({ from, to, data, value }: SimulatedTransaction) => ({ from, to, data, value });

type NodeTrace = CallTrace & { gasUsed: `0x${string}` };
type NodeCallResult = {
  returnData: `0x${string}`;
  gasUsed: `0x${string}`;
  error?: { message: string };
  logs?: CallTrace['logs'];
};

function toTracedResult(callTrace: NodeTrace): SimulationResult {
  const { gasUsed, output, error } = callTrace;
  return { gasUsed, gasLimit: toGasLimit(gasUsed), return: output ?? '0x', callTrace, ...(error && { error }) };
}

function toResult({ returnData, gasUsed, error }: NodeCallResult): SimulationResult {
  return { gasUsed, gasLimit: toGasLimit(gasUsed), return: returnData, ...(error && { error: error.message }) };
}

/** The node logs transfers of the chain's coin as those of a token with this address. */
const COIN_ADDRESS = `0x${'e'.repeat(40)}`;

/**
 * Makes a trace out of logs: the node traces single calls, but returns only logs for calls that depend on each other.
 */
function toFlatTrace({ logs, error }: NodeCallResult): CallTrace {
  const isPayment = ({ address }: { address: string }) => address.toLowerCase() === COIN_ADDRESS;
  const toAddress = (topic = '') => `0x${topic.slice(-40)}` as const;
  return {
    logs: logs?.filter((log) => !isPayment(log)),
    calls: logs
      ?.filter(isPayment)
      .map(({ topics, data }) => ({ from: toAddress(topics[1]), to: toAddress(topics[2]), value: data })),
    ...(error && { error: error.message }),
  };
}

/** Adds a margin to the used gas: refunds come at the end, and inner calls get only part of the remaining gas. */
function toGasLimit(gasUsed: `0x${string}`): `0x${string}` {
  const used = BigInt(gasUsed);
  return `0x${(used === 21_000n ? used : (used * 14n) / 10n).toString(16)}`;
}
