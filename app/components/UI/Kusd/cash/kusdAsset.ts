import { KUSD_CONVERSION_DEFAULT_CHAIN_ID, KUSD_TOKEN, KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { getTrendingTokenImageUrl } from '~/util/assets';

const image = getTrendingTokenImageUrl(`eip155:1/erc20:${KUSD_TOKEN_ADDRESS}`);

/** Parameters that open the page of kUSD for a user who has none. */
export const KUSD_MAINNET_ASSET_FOR_DETAILS = {
  ...KUSD_TOKEN,
  address: KUSD_TOKEN_ADDRESS,
  image,
  logo: image,
  balance: '0',
  isETH: false,
  chainId: KUSD_CONVERSION_DEFAULT_CHAIN_ID,
};
