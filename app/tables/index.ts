import type { HubLoaders } from '~/util/tables';
import { ACTIVITY_TABLES } from './activity';
import { CONFIRM_TABLES } from './confirm';
import { DEVELOPER_TABLES } from './developer';
import { HOME_TABLES } from './home';
import { LINKS_TABLES } from './links';
import { MAIN_TABLES } from './main';
import { PAY_TABLES } from './pay';
import { PERPS_TABLES } from './perps';
import { REMOTE_TABLES } from './remote';
import { RESET_TABLES } from './reset';
import { SEND_TABLES } from './send';
import { TOKEN_LIST_TABLES } from './tokenList';
import { TOKEN_PAGE_TABLES } from './tokenPage';

/**
 * Adds the features to the host screens: there is a file for each host, with an entry for each feature. The host's
 * `tables.ts` defines the type of its entries.
 */
export const ALL_TABLES: HubLoaders = {
  activity: () => ACTIVITY_TABLES,
  confirm: () => CONFIRM_TABLES,
  developer: () => DEVELOPER_TABLES,
  home: () => HOME_TABLES,
  links: () => LINKS_TABLES,
  main: () => MAIN_TABLES,
  pay: () => PAY_TABLES,
  perps: () => PERPS_TABLES,
  remote: () => REMOTE_TABLES,
  reset: () => RESET_TABLES,
  send: () => SEND_TABLES,
  tokenList: () => TOKEN_LIST_TABLES,
  tokenPage: () => TOKEN_PAGE_TABLES,
};
