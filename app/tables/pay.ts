import { usePayWithFiatSection } from '~/components/UI/TransactionPay';
import { type Hubs, OWN } from '~/util/tables';

export const PAY_TABLES: Hubs['pay'] = {
  sections: {
    fiat: () => usePayWithFiatSection,
    crypto: OWN,
  },
  tokenHandlers: {},
  accountRows: {},
};
