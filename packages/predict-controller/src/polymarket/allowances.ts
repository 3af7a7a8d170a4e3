import { type Hex, PERMIT2_ADDRESS } from '@nembra/primitives';
import { maxUint256 } from 'viem';
import { encodeApprove, encodeErc1155Approve, getAllowance, getIsApprovedForAll } from './chain';
import { MATIC_CONTRACTS_V2 } from './contracts';
import { POLYMARKET_V2_PROTOCOL, type PolymarketProtocol } from './protocol';
import { OperationType, type SafeTransaction } from './safe';

/** An approval that a wallet needs before it can trade. */
export type AllowanceRequirement =
  | { type: 'erc20-allowance'; tokenAddress: Hex; spender: Hex }
  | { type: 'erc1155-operator'; tokenAddress: Hex; operator: Hex };

export function getActiveV2AllowanceRequirements(protocol: PolymarketProtocol): AllowanceRequirement[] {
  const { conditionalTokens, exchange, negRiskExchange, negRiskAdapter } = MATIC_CONTRACTS_V2;
  const { tradingToken } = protocol.collateral;
  const venue = [exchange, negRiskExchange, negRiskAdapter];
  return [
    ...[...venue, PERMIT2_ADDRESS].map(
      (spender) => ({ type: 'erc20-allowance', tokenAddress: tradingToken, spender }) as const,
    ),
    ...venue.map((operator) => ({ type: 'erc1155-operator', tokenAddress: conditionalTokens, operator }) as const),
  ];
}

/** Drops the approvals for fees, which are not collected from a deposit wallet. */
export const filterDepositWalletUnsupportedRequirements = (requirements: readonly AllowanceRequirement[]) =>
  requirements.filter(({ type, ...rest }) => !('spender' in rest && rest.spender === PERMIT2_ADDRESS));

export async function inspectMissingRequirements({
  address,
  requirements,
  readAllowance = getAllowance,
  readIsApprovedForAll = getIsApprovedForAll,
}: {
  address: Hex;
  requirements: readonly AllowanceRequirement[];
  readAllowance?: typeof getAllowance;
  readIsApprovedForAll?: typeof getIsApprovedForAll;
}): Promise<AllowanceRequirement[]> {
  const met = await Promise.all(
    requirements.map(async (requirement) => {
      const { tokenAddress } = requirement;
      return requirement.type === 'erc20-allowance'
        ? (await readAllowance({ tokenAddress, owner: address, spender: requirement.spender })) > 0n
        : readIsApprovedForAll({ tokenAddress, owner: address, operator: requirement.operator });
    }),
  );
  return requirements.filter((_, index) => !met[index]);
}

export function compileRequirementTransactions(requirements: readonly AllowanceRequirement[]): SafeTransaction[] {
  return requirements.map((requirement) => ({
    to: requirement.tokenAddress,
    data:
      requirement.type === 'erc20-allowance'
        ? encodeApprove({ spender: requirement.spender, amount: maxUint256 })
        : encodeErc1155Approve({ spender: requirement.operator, approved: true }),
    operation: OperationType.Call,
    value: '0',
  }));
}

export async function planDepositWalletPreflight({
  walletAddress,
  protocol = POLYMARKET_V2_PROTOCOL,
}: {
  walletAddress: Hex;
  protocol?: PolymarketProtocol;
}) {
  const requirements = filterDepositWalletUnsupportedRequirements(getActiveV2AllowanceRequirements(protocol));
  const missingRequirements = await inspectMissingRequirements({ address: walletAddress, requirements });
  return { missingRequirements, transactions: compileRequirementTransactions(missingRequirements) };
}
