import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { TokenDetailsSource, TokenI, TokenRecord } from '~/util/assets';

type Navigate = NavigationReference['navigate'];

export type TokenListLinks = {
  /** Where the networks are chosen that lists and totals take in. */
  networks?(navigate: Navigate): void;
  /** A token's own page. */
  token?(navigate: Navigate, token: TokenI & Pick<TokenRecord, 'securityData'>, source: TokenDetailsSource): void;
  addToken?(navigate: Navigate): void;
};

/** Where token lists lead, a line for each. A control without its line is left out. */
export const TOKEN_LIST_LINKS: TokenListLinks = {
  networks: (navigate) => navigate(RouteNames.SHEET.NETWORK_MANAGER),
  token: (navigate, token, source) => navigate('AssetStackFlow', { ...token, source }),
  addToken: (navigate) => navigate('AddAsset'),
};
