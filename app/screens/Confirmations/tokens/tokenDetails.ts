import { TokenStandard } from '~/constants/tokens';
import { reactQueryService } from '~/core/ReactQueryService';
import { readContract } from './readContract';

/** Empty when the look-up has failed. */
export type TokenDetails = {
  standard?: TokenStandard;
  name?: string;
  symbol?: string;
  decimals?: number;
  balance?: string;
};

type Token = { address: string; networkClientId: string };

const INTERFACE_IDS = { ERC721: '0x80ac58cd', ERC1155: '0xd9b67a26' };
const LONGEST_NAME = 32;

/** Never fails. What a token is, is remembered by network; a failure and a balance are not. */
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
  const token = { address: tokenAddress.toLowerCase(), networkClientId };
  try {
    const details = await reactQueryService.queryClient.fetchQuery({
      queryKey: ['tokenDetails', token],
      queryFn: () => getTokenDetails(token),
      staleTime: Number.POSITIVE_INFINITY,
      networkMode: 'always',
      retry: false,
    });
    if (!userAddress || details.standard !== TokenStandard.ERC20) return details;
    return { ...details, balance: (await readContract(token, 'balanceOf', userAddress).catch(absent))?.toString() };
  } catch {
    return {};
  }
}

/** Nothing when the token does not tell: an amount made with a guess can be wrong by a factor of a trillion. */
export async function fetchErc20Decimals(tokenAddress: string, networkClientId: string): Promise<number | undefined> {
  return (await memoizedGetTokenStandardAndDetails({ tokenAddress, networkClientId })).decimals;
}

export function parseTokenDetailDecimals(decimals: string | number | undefined | null): number | undefined {
  const text = String(decimals ?? '');
  const value = /^\d/.test(text) && !/^0x/i.test(text) ? Number.parseInt(text, 10) : Number.parseInt(text, 16);
  return Number.isNaN(value) ? undefined : value;
}

async function getTokenDetails(token: Token): Promise<TokenDetails> {
  const [is721, is1155, name, symbol, decimals] = await Promise.all([
    readContract(token, 'supportsInterface', INTERFACE_IDS.ERC721).catch(absent),
    readContract(token, 'supportsInterface', INTERFACE_IDS.ERC1155).catch(absent),
    readContract(token, 'name').then(toLabel, absent),
    readContract(token, 'symbol').then(toLabel, absent),
    readContract(token, 'decimals').then(parseTokenDetailDecimals, absent),
  ]);
  if (is721) return { standard: TokenStandard.ERC721, name, symbol };
  if (is1155) return { standard: TokenStandard.ERC1155, name, symbol };
  if (decimals === undefined) throw new Error('The contract does not say what kind of token it is');
  return { standard: TokenStandard.ERC20, name, symbol, decimals };
}

// A contract names itself, and could push the amount off the screen or turn it round.
function toLabel(text: string): string | undefined {
  return text.replace(/\p{C}/gu, '').trim().slice(0, LONGEST_NAME) || undefined;
}

const absent = () => undefined;
