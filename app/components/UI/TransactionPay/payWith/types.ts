import type { PaymentMethodRowProps } from './PaymentMethodRow';

/** One section of the pay-with sheet. */
export type PayWithSectionConfig = {
  id: string;
  title?: string;
  /** "pay-with-section-" and the id unless given. */
  testID?: string;
  rows: PaymentMethodRowProps[];
};
