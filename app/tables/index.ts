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

/** Where features meet the hubs: a file for each hub, a line for each feature. The hub's `tables.ts` says what a line is. */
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
