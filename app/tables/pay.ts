import { type Hubs, OWN } from '~/util/tables';

export const PAY_TABLES: Hubs['pay'] = {
  sections: {
    crypto: OWN,
  },
  tokenHandlers: {},
  accountRows: {},
};
