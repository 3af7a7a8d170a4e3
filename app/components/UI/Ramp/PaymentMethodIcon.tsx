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
  /** The services' name for it, for example "debit-credit-card". */
  paymentMethodType: string | undefined;
};

export const PaymentMethodIcon = ({ paymentMethodType = '', ...props }: PaymentMethodIconProps) => (
  <Icon name={ICONS[paymentMethodType] ?? 'Banknote'} {...props} />
);
