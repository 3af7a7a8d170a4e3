/*
 * Joins three sources into one list of wallets: the issuer's registered wallets, its spending
 * priorities and the token details in the feature flag. fetchWalletDetails requests the first two
 * together, matches them and sorts the result; mapWalletDetailsToAssets then turns that list into
 * funding assets without further requests. A failed priority request usually costs only the order,
 * whereas a failed wallet request fails the whole call.
 */
import { type CaipChainId, DecimalAmountSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import { isCardAuthTokenError, mapApiError } from '../errors';
import type { CardFeatureFlag } from '../flags';
import { mapAllowanceToFundingStatus } from '../fundingStatus';
import { networkToCaipChainId } from '../networks';
import { readAnswer } from '../readAnswer';
import type { CardTokenSet, FundingAsset } from '../records';
import type { BaanxService } from './BaanxService';

/**
 * A missing or null amount counts as "0", so a wallet without an allowance is still listed.
 */
const AmountTextSchema = v.nullish(DecimalAmountSchema, '0');

const WalletSchema = v.object({
  address: v.string(),
  currency: v.string(),
  balance: AmountTextSchema,
  allowance: AmountTextSchema,
  network: v.string(),
});
const PrioritySchema = v.object({
  id: v.number(),
  address: v.string(),
  currency: v.string(),
  network: v.string(),
  priority: v.number(),
});

type Priority = v.InferOutput<typeof PrioritySchema>;

/** A wallet that the user has registered with the issuer, with its place in the spending order. */
export type WalletDetail = v.InferOutput<typeof WalletSchema> & {
  /** 0 if it has no place yet. */
  id: number;
  /**
   * Lower numbers come first. A wallet without a place gets a number behind all the known ones.
   */
  priority: number;
  caipChainId: CaipChainId;
  tokenDetails: { address?: string; decimals?: number; symbol: string; name?: string };
};

type Options = {
  service: BaanxService;
  flag: CardFeatureFlag | undefined;
  report(error: unknown, operation: string): void;
};

/** The user's wallets in spending order. Throws if they cannot be read, as an empty list would mean "none". */
export async function fetchWalletDetails(
  tokens: CardTokenSet,
  { service, flag, report }: Options,
): Promise<WalletDetail[]> {
  try {
    const [walletsAnswer, priorities] = await Promise.all([
      service.requestAs(tokens, '/v1/wallet/external'),
      service
        .requestAs(tokens, '/v1/wallet/external/priority')
        .then((answer) => readAnswer(usableEntries(PrioritySchema), answer, 'fetchWalletDetails'))
        .catch((error): Priority[] => {
          // A rejected sign-in must reach the caller; reported as a mere lack of priorities, it
          // would go unnoticed.
          if (isCardAuthTokenError(error)) throw error;
          report(error, 'fetchWalletDetails');
          return [];
        }),
    ]);
    const wallets = readAnswer(usableEntries(WalletSchema), walletsAnswer, 'fetchWalletDetails');
    // One more than the highest priority: 1 and 3 give 4, and an empty list gives 1. The 0 is
    // needed because Math.max without arguments is -Infinity.
    const last = Math.max(0, ...priorities.map(({ priority }) => priority)) + 1;
    return wallets
      .flatMap((wallet): WalletDetail[] => {
        const caipChainId = networkToCaipChainId(wallet.network);
        // A wallet on a network without a known chain is left out, as an asset needs a chain id.
        if (!caipChainId) return [];
        const token = flag?.chains?.[caipChainId]?.tokens?.find((one) => isSame(one?.symbol, wallet.currency));
        // All three values must match, because one address can be registered for several
        // currencies and networks.
        const place = priorities.find(
          ({ address, currency, network }) =>
            isSame(address, wallet.address) && isSame(currency, wallet.currency) && isSame(network, wallet.network),
        );
        // The priority uses ||, so an issuer's 0 counts as no place, like a missing one. Wallets
        // that share the last place keep the issuer's order, since the sort is stable.
        return [
          {
            ...wallet,
            network: wallet.network.toLowerCase(),
            id: place?.id ?? 0,
            priority: place?.priority || last,
            caipChainId,
            tokenDetails: {
              address: token?.address ?? undefined,
              decimals: token?.decimals ?? undefined,
              symbol: token?.symbol || wallet.currency.toUpperCase(),
              name: token?.name ?? undefined,
            },
          },
        ];
      })
      .sort((left, right) => left.priority - right.priority);
  } catch (error) {
    throw mapApiError(error, 'fetchWalletDetails');
  }
}

/**
 * The spendable amount is the lower of balance and allowance: "10" and "2.5" give "2.5". Numbers
 * serve only for the comparison, and the original text is returned, so no digits are lost. An id
 * of 0 means no priority entry and sets no externalId.
 */
export function mapWalletDetailsToAssets(details: readonly WalletDetail[]): FundingAsset[] {
  return details
    .map(({ address, balance, allowance, tokenDetails, caipChainId, priority, id }) => ({
      symbol: tokenDetails.symbol,
      name: tokenDetails.name ?? '',
      address: tokenDetails.address ?? '',
      walletAddress: address,
      decimals: tokenDetails.decimals,
      chainId: caipChainId,
      spendableBalance: Number(balance) < Number(allowance) ? balance : allowance,
      spendingCap: allowance,
      priority,
      status: mapAllowanceToFundingStatus(Number(allowance)),
      ...(id !== 0 && { externalId: id }),
    }))
    .filter(({ symbol }) => symbol);
}

/**
 * A missing left value never matches, because undefined is not equal to a string.
 */
const isSame = (left: string | null | undefined, right: string) => left?.toLowerCase() === right.toLowerCase();
