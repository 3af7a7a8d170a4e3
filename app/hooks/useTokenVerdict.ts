import { withTimeLimit } from '@nembra/controller-host';
import { skipToken, useQuery } from '@tanstack/react-query';
import { HOUR, SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import type { BridgeToken, SecurityDataType } from '~/util/assets';
import { getAssetIdOfBridgeToken, isNegativeSecurityType } from '~/util/swaps';

const LONGEST_WAIT_MS = 4 * SECOND;

const NOTHING: Awaited<ReturnType<typeof EngineHolder.context.PhishingController.bulkScanTokens>> = {};

export type TokenVerdict = {
  type?: SecurityDataType;
  /** A trade waits for it: what has not been checked has not passed. */
  isPending: boolean;
  /** Nobody has answered. */
  hasFailed: boolean;
};

/** What the security service says of a token that is about to be bought. Coins need no verdict. */
export function useTokenVerdict(token: BridgeToken | undefined): TokenVerdict {
  const known = token?.securityData?.type;
  const assetId = token && getAssetIdOfBridgeToken(token);
  const isAsked = assetId !== undefined && !assetId.includes('/slip44:') && !isNegativeSecurityType(known);
  const { data, isPending, isError } = useQuery({
    queryKey: ['token-verdict', assetId],
    queryFn: isAsked
      ? async () => {
          const scan = EngineHolder.context.PhishingController.bulkScanTokens([assetId]);
          const [result] = Object.values(await withTimeLimit(scan, LONGEST_WAIT_MS, () => NOTHING));
          if (!result) throw new Error('There is no verdict on the token');
          return result.resultType;
        }
      : skipToken,
    staleTime: HOUR,
    retry: false,
    networkMode: 'always',
  });
  return { type: data ?? known, isPending: isAsked && isPending, hasFailed: isAsked && isError };
}
