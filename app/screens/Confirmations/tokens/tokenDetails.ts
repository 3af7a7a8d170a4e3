import { cleanLabel } from '@nembra/primitives';
import { TokenStandard } from '~/constants/tokens';
import { Engine } from '~/core/Engine';
import { reactQueryService } from '~/core/ReactQueryService';

/** Empty if the lookup failed. */
export type TokenDetails = {
  standard?: TokenStandard;
  name?: string;
  symbol?: string;
  decimals?: number;
  balance?: string;
};

const LONGEST_NAME = 32;

/** Never rejects. A token's details are cached by network; failures and balances are not. */
export async function memoizedGetTokenStandardAndDetails({
  tokenAddress,
  userAddress,
  networkClientId,
}: {
  tokenAddress?: string;
  userAddress?: string;
  networkClientId: string;
}): Promise<TokenDetails> {
  if (!tokenAddress) return {};
  try {
    const details = await reactQueryService.queryClient.fetchQuery({
      queryKey: ['tokenDetails', networkClientId, tokenAddress.toLowerCase()],
      queryFn: () => getTokenDetails(tokenAddress, networkClientId),
      staleTime: Number.POSITIVE_INFINITY,
      networkMode: 'always',
      retry: false,
    });
    if (!userAddress || details.standard !== TokenStandard.ERC20) return details;
    const { AssetsContractController } = Engine.context;
    const balance = await AssetsContractController.getERC20BalanceOf(tokenAddress, userAddress, networkClientId).catch(
      () => undefined,
    );
    return { ...details, balance: balance?.toString() };
  } catch (error) {
    return error instanceof DecimalsMissing ? error.details : {};
  }
}

/**
 * The answer about the decimals may have been lost, so it is requested again next time. The other details are still
 * used.
 */
class DecimalsMissing extends Error {
  constructor(readonly details: TokenDetails) {
    super('The token has not told its decimals');
  }
}

/**
 * Undefined if the token does not return its decimals: an amount based on a guess can be wrong by a factor of a
 * trillion.
 */
export async function fetchErc20Decimals(tokenAddress: string, networkClientId: string): Promise<number | undefined> {
  return (await memoizedGetTokenStandardAndDetails({ tokenAddress, networkClientId })).decimals;
}

export function parseTokenDetailDecimals(decimals: string | number | undefined | null): number | undefined {
  const text = String(decimals ?? '');
  const value = /^\d/.test(text) && !/^0x/i.test(text) ? Number.parseInt(text, 10) : Number.parseInt(text, 16);
  return Number.isNaN(value) ? undefined : value;
}

async function getTokenDetails(address: string, networkClientId: string): Promise<TokenDetails> {
  const { AssetsContractController } = Engine.context;
  const { standard, name, symbol, decimals } = await AssetsContractController.getTokenStandardAndDetails(
    address,
    undefined,
    undefined,
    networkClientId,
  );
  const details = { standard, name: toLabel(name), symbol: toLabel(symbol), decimals };
  if (standard === TokenStandard.ERC20 && decimals === undefined) throw new DecimalsMissing(details);
  return details;
}

// A contract chooses its own name, which could push the amount off the screen or reverse the text.
function toLabel(text = ''): string | undefined {
  return cleanLabel(text, LONGEST_NAME) || undefined;
}
