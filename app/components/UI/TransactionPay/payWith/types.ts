import type { PaymentMethodRowProps } from './PaymentMethodRow';

export type PayWithSectionConfig = {
  id: string;
  title?: string;
  /** By default, "pay-with-section-" and the id. */
  testID?: string;
  rows: PaymentMethodRowProps[];
};
