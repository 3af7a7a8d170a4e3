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
  /** Such as "debit-credit-card", as the services write it. */
  paymentMethodType: string | undefined;
};

/** What kind of payment it is, at a glance. */
export const PaymentMethodIcon = ({ paymentMethodType = '', ...props }: PaymentMethodIconProps) => (
  <Icon name={ICONS[paymentMethodType] ?? 'Banknote'} {...props} />
);
