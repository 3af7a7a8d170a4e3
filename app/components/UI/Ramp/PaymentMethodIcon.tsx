import { Icon, type IconName, type IconProps } from '@nembra/design-system';

const ICONS: Readonly<Record<string, IconName>> = {
  'debit-credit-card': 'Card',
  'bank-transfer': 'Bank',
  'bank-app': 'Mobile',
  mobile: 'Mobile',
  wallet: 'Wallet',
  cash: 'Banknote',
};

type PaymentMethodIconProps = Omit<IconProps, 'name'> & {
  /** As named by the services, for example "debit-credit-card". */
  paymentMethodType: string | undefined;
};

/** An icon for the type of payment. */
export const PaymentMethodIcon = ({ paymentMethodType = '', ...props }: PaymentMethodIconProps) => (
  <Icon name={ICONS[paymentMethodType] ?? 'Banknote'} {...props} />
);
