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

/** All that a call and the calls in it have logged. */
export function collectLogs(trace: CallTrace | undefined): SimulatedLog[] {
  return [...(trace?.logs ?? []), ...(trace?.calls ?? []).flatMap(collectLogs)];
}

/** An account that is upgraded by the transaction already has its new code when the transaction runs. */
function withDelegations({ transactions, overrides }: Request): Overrides {
  const all: Overrides = { ...overrides };
  for (const { address, from } of transactions.flatMap(({ authorizationList = [] }) => authorizationList)) {
    all[from] = { ...all[from], code: `0xef0100${address.slice(2)}` };
  }
  return all;
}

// Fees are left out, because their payment would hide what the transaction itself moves.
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

/** Where the node reports a payment of coins, as if they were a token. */
const COIN_ADDRESS = `0x${'e'.repeat(40)}`;

/** The node traces one call at a time. Of calls that build on each other it gives the logs, which tell as much. */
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

/** A call needs more than it uses: refunds come at the end, and inner calls get only part of what is left. */
function toGasLimit(gasUsed: `0x${string}`): `0x${string}` {
  const used = BigInt(gasUsed);
  return `0x${(used === 21_000n ? used : (used * 14n) / 10n).toString(16)}`;
}
