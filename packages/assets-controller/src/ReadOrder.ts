import { entriesOf, getChainIdOfAsset } from '@nembra/primitives';
import type { DataRequest, DataResponse } from './types';

let lastReadNumber = 0;

/** For a read that is about to leave. */
export function takeReadNumber(): number {
  lastReadNumber += 1;
  return lastReadNumber;
}

/** A slow read that left before a payment must not undo one that left after it, nor mark it as failed. */
export class ReadOrder {
  /** Of the latest read that worked, by account and chain. */
  readonly #latest = new Map<string, number>();

  /** Gives a read without the accounts and chains on which a later one has come first, and notes the others. */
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
      // No other read has looked for these.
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
