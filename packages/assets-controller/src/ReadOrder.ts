import { entriesOf, getChainIdOfAsset } from '@nembra/primitives';
import type { DataRequest, DataResponse } from './types';

let lastReadNumber = 0;

/** Returns the number of a new read; call it before the request is sent. */
export function takeReadNumber(): number {
  lastReadNumber += 1;
  return lastReadNumber;
}

/**
 * Keeps the order of reads: a slow read from before a payment must not overwrite a newer one, nor mark it as failed.
 */
export class ReadOrder {
  /** The number of the latest successful read, by account and chain. */
  readonly #latest = new Map<string, number>();

  /**
   * Removes the accounts and chains for which a later read has already arrived, and records this read for the others.
   */
  dropOvertaken(response: DataResponse, read: DataRequest): [DataResponse, DataRequest] {
    const { readNumber = takeReadNumber() } = read;
    const isCurrent = (accountId: string, chainId: string) =>
      (this.#latest.get(`${accountId} ${chainId}`) ?? 0) <= readNumber;
    const accountsWithSupportedChains = read.accountsWithSupportedChains.map(({ account, supportedChains }) => {
      const current = supportedChains.filter(
        (chainId) => read.chainIds.includes(chainId) && isCurrent(account.id, chainId),
      );
      for (const chainId of current) {
        if (response.errors?.[chainId] === undefined) this.#latest.set(`${account.id} ${chainId}`, readNumber);
      }
      return { account, supportedChains: current };
    });
    const assetsBalance = entriesOf(response.assetsBalance).map(([accountId, balances]) => {
      // Only this read has looked for the detected assets.
      const detected = response.detectedAssets?.[accountId] ?? [];
      const current = entriesOf(balances).filter(
        ([assetId]) => isCurrent(accountId, getChainIdOfAsset(assetId)) || detected.includes(assetId),
      );
      return [accountId, Object.fromEntries(current)];
    });
    const completeChains = entriesOf(response.completeChains).map(([accountId, chainIds]) => [
      accountId,
      chainIds.filter((chainId) => isCurrent(accountId, chainId)),
    ]);
    const unreadBalances = entriesOf(response.unreadBalances).map(([accountId, assetIds]) => [
      accountId,
      assetIds.filter((assetId) => isCurrent(accountId, getChainIdOfAsset(assetId))),
    ]);
    return [
      {
        ...response,
        assetsBalance: Object.fromEntries(assetsBalance),
        completeChains: Object.fromEntries(completeChains),
        unreadBalances: Object.fromEntries(unreadBalances),
      },
      { ...read, accountsWithSupportedChains },
    ];
  }
}
