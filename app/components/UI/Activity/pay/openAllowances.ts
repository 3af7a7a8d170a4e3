import { type Hex, isSameHex, PERMIT2_ADDRESS, readAmount } from '@nembra/primitives';
import { isFinalStatus, readApproval, type TransactionMeta, withApprovalAmount } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';

/** An allowance given by a payment, and the call that revokes it. */
export type GivenAllowance = {
  owner: Hex;
  chainId: Hex;
  networkClientId: string;
  token: Hex;
  spender: Hex;
  revocation: Hex;
};

/** The allowances given by the steps of a payment. Contracts that only take what is signed for are left out. */
export function listAllowances(steps: readonly TransactionMeta[]): GivenAllowance[] {
  const given = steps
    .filter(({ status }) => isFinalStatus(status))
    .flatMap(({ chainId, nestedTransactions = [], networkClientId, txParams }) =>
      [txParams, ...nestedTransactions].flatMap(({ data, to, value }) => {
        const { isAlone, spender, tokenAddress: token, value: amount } = readApproval({ data, to, value }) ?? {};
        if (!data || !isAlone || !spender || !token || !amount || isSameHex(spender, PERMIT2_ADDRESS)) return [];
        const revocation = withApprovalAmount(data, 0n);
        return [{ owner: txParams.from, chainId, networkClientId, token, spender, revocation }];
      }),
    );
  return given.filter(({ chainId, spender, token }, index) => {
    const isSame = (other: GivenAllowance) =>
      other.chainId === chainId && isSameHex(other.spender, spender) && isSameHex(other.token, token);
    return given.findIndex(isSame) === index;
  });
}

/** Reads the remaining allowance from the chain, in the smallest unit. */
export async function readAllowance({ networkClientId, owner, spender, token }: GivenAllowance): Promise<string> {
  const { provider } = EngineHolder.context.NetworkController.getNetworkClientById(networkClientId);
  const words = [owner, spender].map((address) => address.slice(2).toLowerCase().padStart(64, '0'));
  const call = { to: token, data: `0xdd62ed3e${words.join('')}` };
  const left = readAmount(await provider.request({ method: 'eth_call', params: [call, 'latest'] }));
  if (left === undefined) throw new Error('The node tells no allowance');
  return String(left);
}
