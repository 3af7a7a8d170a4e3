/*
 * Collects positions into one group per `groupId` in a single pass, adding up signed values as it
 * goes, then sorts the finished groups by total. A group's name, image and chain come from the
 * first of its positions.
 */
import type { DeFiPosition, DeFiProtocolGroup } from './types';

/** Sorts the most valuable protocol first. */
export function groupByProtocol(positions: readonly DeFiPosition[]): DeFiProtocolGroup[] {
  const groups = new Map<string, DeFiProtocolGroup>();
  for (const position of positions) {
    const { groupId, protocolName: name, protocolImage: image, chainId, marketValue } = position;
    const group = groups.get(groupId) ?? {
      groupId,
      name,
      ...(image && { image }),
      chainId,
      marketValue: 0,
      hasUnpriced: false,
      positions: [],
    };
    group.positions.push(position);
    // Supplying 100, borrowing 30 and holding one unpriced position gives 70 with the flag set.
    if (marketValue === undefined) group.hasUnpriced = true;
    else group.marketValue += toSigned(position);
    groups.set(groupId, group);
  }
  return [...groups.values()].sort((one, other) => other.marketValue - one.marketValue);
}

/** A position's value for its owner: debts are negative. */
function toSigned({ marketValue = 0, positionType }: DeFiPosition): number {
  return positionType === 'borrow' ? -marketValue : marketValue;
}
