import { type Hex, isObject, isSameHex, PERMIT2_ADDRESS, readAmount } from '@nembra/primitives';
import {
  ApproveMethod,
  isFinalStatus,
  readApproval,
  type TransactionMeta,
  withApprovalAmount,
  writeAllowanceQuery,
} from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';

/** An allowance given by a payment. */
export type GivenAllowance = {
  owner: Hex;
  chainId: Hex;
  networkClientId: string;
  token: Hex;
  spender: Hex;
  /** The call that reads what is left. */
  query: { to: Hex; data: Hex };
  /** The call that revokes it. */
  revocation: { to: Hex; data: Hex };
};

const APPROVE_SELECTOR = '0x095ea7b3';
const CHANGES: readonly ApproveMethod[] = [ApproveMethod.INCREASE_ALLOWANCE, ApproveMethod.DECREASE_ALLOWANCE];

/** The allowances given by the steps of a payment. Contracts that only take what is signed for are left out. */
export function listAllowances(steps: readonly TransactionMeta[]): GivenAllowance[] {
  const given = steps
    .filter(({ status }) => isFinalStatus(status))
    .flatMap(({ chainId, nestedTransactions = [], networkClientId, txParams }) =>
      [txParams, ...nestedTransactions].flatMap(({ data, to, value }) => {
        const approval = readApproval({ data, to, value });
        if (!data || !to || !approval?.isAlone || !approval.value) return [];
        const { approveMethod, spender, tokenAddress: token } = approval;
        if (isSameHex(spender, PERMIT2_ADDRESS) || approveMethod === ApproveMethod.SET_APPROVAL_FOR_ALL) return [];
        // A call that raises or lowers the allowance by zero would revoke nothing.
        const setting: Hex = CHANGES.includes(approveMethod)
          ? `${APPROVE_SELECTOR}${data.slice(APPROVE_SELECTOR.length)}`
          : data;
        const owner = txParams.from;
        const revocation = { to, data: withApprovalAmount(setting, 0n) };
        const query = writeAllowanceQuery(owner, approval);
        return [{ owner, chainId, networkClientId, token, spender, query, revocation }];
      }),
    );
  return given.filter(({ chainId, query }, index) => {
    const isSame = (other: GivenAllowance) =>
      other.chainId === chainId && isSameHex(other.query.to, query.to) && other.query.data === query.data;
    return given.findIndex(isSame) === index;
  });
}

/** Reads the remaining allowance from the chain, in the smallest unit. Zero if it has expired. */
export async function readAllowance({ networkClientId, query }: GivenAllowance): Promise<string> {
  const { provider } = EngineHolder.context.NetworkController.getNetworkClientById(networkClientId);
  const answer = await provider.request({ method: 'eth_call', params: [query, 'latest'] });
  // Permit2 also returns when the allowance expires.
  const [, amount, end] = /^0x([\da-f]{64})([\da-f]{64})?/i.exec(String(answer)) ?? [];
  if (amount === undefined) throw new Error('The node tells no allowance');
  if (end !== undefined && BigInt(`0x${amount}`) > 0n) {
    const block = await provider.request({ method: 'eth_getBlockByNumber', params: ['latest', false] });
    const now = isObject(block) ? readAmount(block.timestamp) : undefined;
    if (now !== undefined && now > BigInt(`0x${end}`)) return '0';
  }
  return String(BigInt(`0x${amount}`));
}
