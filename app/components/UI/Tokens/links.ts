import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { TokenDetailsSource, TokenI, TokenRecord } from '~/util/assets';

type Navigate = NavigationReference['navigate'];

export type TokenListLinks = {
  /** Opens the selection of networks for lists and totals. */
  networks?(navigate: Navigate): void;
  /** Opens a token's page. */
  token?(navigate: Navigate, token: TokenI & Pick<TokenRecord, 'securityData'>, source: TokenDetailsSource): void;
  addToken?(navigate: Navigate): void;
};

/** The screens that token lists open. A control without an entry is left out. */
export const TOKEN_LIST_LINKS: TokenListLinks = {
  networks: (navigate) => navigate(RouteNames.SHEET.NETWORK_MANAGER),
  token: (navigate, token, source) => navigate('AssetStackFlow', { ...token, source }),
  addToken: (navigate) => navigate('AddAsset'),
};
