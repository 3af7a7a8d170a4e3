import { BigNumber } from 'bignumber.js';
import type { ExitRequest } from './api/records';

/** Rounding can leave one share behind. */
export function isExitRequestClaimable({ exitQueueIndex, leftShares }: ExitRequest): boolean {
  return exitQueueIndex !== '-1' && (leftShares === '0' || leftShares === '1');
}

/** What a request is worth that still waits, in wei. A part of it can be processed already. */
export function getWaitingAssets({ claimedAssets, leftShares = '0', totalShares }: ExitRequest, exchangeRate: string) {
  return new BigNumber(claimedAssets ? leftShares : totalShares).times(exchangeRate).plus(claimedAssets ?? 0);
}
